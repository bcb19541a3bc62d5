// Plays an economy on the command line: dotnet run --project tools/Simulators -- cookies numberFunction=3 StepWithSaves 60 60 500
// Without arguments it says what there is. Purchases go to the standard output, all else to the error output.
using Grellix.Simulators;

return CommandLine.Run(args);
