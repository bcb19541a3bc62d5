/*
 * Runs the simulators through CommandLine.Run, as a user would from a console, and checks the
 * tables they write, the messages they give and their exit codes. Run redirects the console and
 * sets the culture for one call, then puts both back. Tables go to a temporary folder that each
 * test case has for itself and deletes at the end. The last test drives one model directly,
 * without the command line.
 */
using System.Globalization;
using Grellix.Simulators;

namespace Grellix.Engine.Tests;

public sealed class SimulatorTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("simulators").FullName;

    public void Dispose() => Directory.Delete(folder, true);

    /// <summary>
    /// In the expected text "|" parts the rows and ";" the columns. The numbers of the operation
    /// show in the first column: "1 10 3" gives three rows, at 10, 20 and 30.
    /// </summary>
    [Theory]
    [InlineData("cookies", "StepWithSaves 1 10 3", "TempDataCookie.txt", "10;10;10; ;1.1; |20;20;21; ;1.2; |30;30;33; ;1.3; ")]
    [InlineData("candies", "StepWithSaves 1 6 2", "TempDataHaloween.txt", "6;4;20;0.6666667;3.333333; ; ; ;|12;8;40;0.6666667;3.96;1; ; ;")] // the second one buys
    [InlineData("mushrooms", "StepWithSaves 1 5 2", "TempDataMushroom.txt", "10;1.10504;1.451999;1.10334;1;1_4_1;2 [1.10334]; ; ; ; ; ;")] // the first row is only the columns' names
    [InlineData("scientist", "StepWithSaves 1 75 3", "TempDataScientist.txt",
        "75;75;2.50;0.00;0.00; ; ;2.00[2.00];5.00;2.00;2.50;1.00;0.00;0.00;|150;150;5.00;0.00;0.00;1; ;2.00[2.00];5.00;2.00;2.50;1.00;0.00;|225;225;5.00;0.00;0.00;1; ;")]
    public void First_rows_are_as_worked_out_by_hand(string simulator, string operation, string file, string rows)
    {
        // Both passes write to the same folder, so the second one also shows that a run replaces
        // the table instead of adding to it.
        foreach (var separator in new[] { ".", "," })
        {
            Run(separator, [simulator, $"to={folder}", "seed=1", .. operation.Split(' ')]);
            var written = File.ReadAllLines(Path.Combine(folder, file))[1..];
            var expected = rows.Split('|');
            Assert.Equal(expected.Length, written.Length);
            // Expected rows are written with a point, which is exchanged for the separator of this
            // pass. They are only beginnings: columns after them are not compared.
            Assert.All(expected.Zip(written), row => Assert.StartsWith(row.First.Replace(".", separator), row.Second));
        }
    }

    [Fact]
    public void The_same_seed_gives_the_same_table()
    {
        // The three runs share one file name, so each table is read before the next run writes
        // over it. Spreading into the array makes the runs happen here, in the order 7, 7, 8.
        string[] tables = [.. new[] { 7, 7, 8 }.Select(seed =>
        {
            Run(".", ["scientist", $"to={folder}", $"seed={seed}", "UpgradeCompMode=1", "StepWithSaves", "60", "600", "20"]);
            return File.ReadAllText(Path.Combine(folder, "TempDataScientist.txt"));
        })];
        Assert.Equal(tables[0], tables[1]);
        Assert.NotEqual(tables[0], tables[2]);
    }

    [Theory]
    [InlineData("cookies Jump", "no operation 'Jump'")]
    [InlineData("cookies crumbs=3", "no field 'crumbs'")]
    [InlineData("cookies Step 3", "needs 2 arguments")]
    [InlineData("cookies Step 3 fast", "deltaTime: 'fast'")]
    [InlineData("profit SimulateAndCreateHist 0", "count must be")]
    [InlineData("profit startCPI=0 Simulate", "startCPI must be")]
    [InlineData("profit scaleCPIByTrafficCoef=1 Simulate", "scaleCPIByTrafficCoef must be")]
    public void Mistakes_are_named_and_run_nothing(string line, string message)
    {
        // Mistakes in names, in the number of arguments, in their form and in their range all end
        // with code 2 and a message on the error stream.
        var (code, said) = Run(".", line.Split(' '));
        Assert.Equal(2, code);
        Assert.Contains(message, said);
    }

    [Fact]
    public void A_step_that_no_longer_moves_the_clock_ends_the_run()
    {
        // The first step carries the clock to about 1e9. Neighbouring single precision numbers are
        // 64 apart there, so adding 1 gives the same number again. The run stops with a notice,
        // but its code is still 0.
        var (code, said) = Run(".", ["mushrooms", $"to={folder}", "Step", "1", "1e9", "Step", "5", "1"]);
        Assert.Equal(0, code);
        Assert.Contains("no longer moves the clock", said);
    }

    [Fact]
    public void An_operation_changes_the_computer_of_the_run() =>
        Assert.Contains("currentComputer = 42.95 (2 2 2 2)", Run(".", ["scientist", $"to={folder}", "ComputerWithRarity", "2"]).Said);

    [Fact]
    public void Two_weeks_of_bought_players()
    {
        var model = new ProbabilityModelGrellixOperations();
        // Init has to come before the first week is simulated. Each further call of
        // SimulateOneWeek adds to the totals of the weeks before.
        model.Init();
        Assert.True(model.SimulateOneWeek());
        Assert.Equal((500000, 500000, 1.03309f), (model.totalProfit, model.totalInstalls, model.currentGrowCPI));
        model.SimulateOneWeek();
        Assert.Equal(500000 + 458794, model.totalProfit, 1f);
    }

    static (int Code, string Said) Run(string separator, string[] args)
    {
        var (output, error, culture) = (Console.Out, Console.Error, CultureInfo.CurrentCulture);
        using var said = new StringWriter();
        // CultureInfo.InvariantCulture is read-only, so a clone gets the separator.
        var written = (CultureInfo)CultureInfo.InvariantCulture.Clone();
        written.NumberFormat.NumberDecimalSeparator = separator;
        try
        {
            CultureInfo.CurrentCulture = written;
            Console.SetOut(TextWriter.Null);
            Console.SetError(said);
            // The tuple is evaluated from left to right, so the text is read after the run has
            // written it.
            return (CommandLine.Run(args), said.ToString());
        }
        finally
        {
            // Console streams belong to the whole process, so they must be put back even when the
            // run throws.
            CultureInfo.CurrentCulture = culture;
            Console.SetOut(output);
            Console.SetError(error);
        }
    }
}
