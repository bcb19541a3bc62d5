/*
 * Holds the engine to limits on memory, frames and time where there is next to nothing to do:
 * commands and flows, an update, an idle frame, dropped log text, injection, module installation
 * and the scanning of code. Run sets up one App with empty handlers and measures against it, then
 * calls MakeObjects, InstallModules and ScanCode, which make their own objects and modules. Order
 * matters: the handlers must be registered before the first command, and the bare frame must be
 * measured before the main loop starts.
 */
using System.Reflection;

namespace Grellix.Bench;

static class AppBench
{
    public static void Run()
    {
        Log.Level = LogLevel.Error;
        using var main = Frame.TakeThread();
        var app = App.Current = new App(GamePlatform.ANDROID_PROD);
        app.RegisterCommandHandler(typeof(IdleCommand), new IdleHandler());
        app.RegisterFlowRunner(typeof(IdleFlow), new IdleRunner());
        app.RegisterFlowRunner(typeof(AppUpdateFlow), new IdleRunner());

        var world = World.Default;
        Measure.AtMost(0, Measure.Bytes(() => world.Execute(new IdleCommand())), "bytes for a command that changes nothing");
        Measure.AtMost(0, Measure.Bytes(() => world.InitiateFlow(new IdleFlow())), "bytes for a flow that ends at once");

        var frame = Clock.FrameNumber;
        RunFlows(app, 40).Forget();
        Measure.AtMost(0, Clock.FrameNumber - frame, "frames for 40 such flows in a row");

        var update = new AppUpdateFlowRunner(UdRoot.Create(static args => new GameData(args)).Value)
        {
            // Order sets the number of rows, each of them the empty IdleFlow, so that what remains
            // to be measured is the update's own cost.
            Rows = [.. Enumerable.Repeat(AppUpdateFlowRunner.Run<IdleFlow>(), AppUpdateFlowRunner.Order.Count)],
        };
        Measure.AtMost(0, Measure.Bytes(() => update.Execute(app.FlowContext, default).Done()), "bytes for an update in which nothing is due");

        Frame.Turn(0.01);
        // This base must be taken before the main loop runs. Afterwards the loop's cost sits in
        // each turned frame, and the loop would be compared with itself.
        var idleFrame = Measure.Bytes(() => Frame.Turn(0.01));
        using var loop = new LifetimeController();
        new MainLoop(app, loop).Run().Forget();
        for (var i = 0; i < 10; i++) Frame.Turn(0.01);
        Measure.AtMost(idleFrame, Measure.Bytes(() => Frame.Turn(0.01)), "bytes for an idle frame with the main loop, as without it");

        // The level is Error, so this text is dropped. Zero bytes can be reached only if the
        // interpolated string is not built before the level is looked at.
        Measure.AtMost(0, Measure.Bytes(() => Log.Information($"Frame {frame} of {app.Platform}")), "bytes for an information that the log drops");
        MakeObjects();
        InstallModules();
        ScanCode();
    }

    static async Task RunFlows(App app, int count)
    {
        for (var i = 0; i < count; i++) await app.FlowContext.InitiateFlow(new IdleFlow());
    }

    static void MakeObjects()
    {
        var (one, two, three) = (new Service(), new Service(), new Service());
        // The placeholder leaves the constructor's string open for the one that the delegate is
        // given; the two services are fixed when the factory is compiled. The delegate's int has
        // no counterpart in Made, and the handwritten lambda ignores it too, so both sides make
        // the same object.
        object[] arguments = [one, new InjectValuePlaceholder(typeof(string)), two];
        var field = Injection.FieldsOf(typeof(Made)).Single();
        var factory = (Func<string, int, Made>)Injection.CompileFactory(typeof(Func<string, int, Made>), typeof(Made), arguments, [(field, three)]);
        Measure.Show(5, Measure.Ratio(() => Many(factory), () => Many((text, _) => new Made(one, text, two) { Third = three })), "times as long to make an object by injection as by new");

        static void Many(Func<string, int, Made> make)
        {
            for (var i = 0; i < 1000; i++) _ = make("", i);
        }
    }

    static void InstallModules()
    {
        var modules = Enumerable.Range(0, 100).Select(static number => new EmptyModule { Name = $"{number}" });
        var frame = Clock.FrameNumber;
        var install = ScriptableModuleInstaller.Install(modules, GamePlatform.ANDROID_PROD, static _ => { }, new ServicesContainer());
        while (!install.IsCompleted) Frame.Turn(0.01);
        Measure.AtMost(5, Clock.FrameNumber - frame, "frames to install 100 modules without work");
    }

    static void ScanCode()
    {
        var code = new CountedCode();
        // Both modules get the same CountedCode, so two separate scans would make Scans 2 and
        // break the limit of 1.
        IScriptableModule[] modules = [new LifetimeModule(Lifetime.Eternal), new EcsSystemsBinderModule([code], World.Default), new HandlersModule([code])];
        var install = ScriptableModuleInstaller.Install(modules, GamePlatform.ANDROID_PROD, static _ => { }, new ServicesContainer());
        while (!install.IsCompleted) Frame.Turn(0.01);
        install.Done();
        Measure.AtMost(1, code.Scans, "scans of each code unit at the start");
    }

    sealed class CountedCode : Assembly
    {
        public int Scans { get; private set; }

        public override Type[] GetTypes()
        {
            Scans++;
            return [typeof(IdleHandler), typeof(IdleRunner)];
        }
    }

    readonly record struct IdleCommand : ICommand;

    readonly record struct IdleFlow : IFlow;

    sealed class IdleHandler : ICommandHandler<IdleCommand>
    {
        public void Execute(CommandContext context, IdleCommand command)
        {
        }
    }

    sealed class IdleRunner : IFlowRunner<IdleFlow>, IFlowRunner<AppUpdateFlow>
    {
        /// <summary>
        /// A finished task lets whoever awaits it go on at once, without waiting for a frame.
        /// </summary>
        public Task Execute(FlowContext context, IdleFlow flow) => Task.CompletedTask;

        public Task Execute(FlowContext context, AppUpdateFlow flow) => Task.CompletedTask;
    }

    sealed class Service;

    sealed class Made(Service first, string text, Service second)
    {
        public readonly Service First = first, Second = second;
        public readonly string Text = text;
        [Inject] public Service? Third;
    }

    sealed class EmptyModule : ScriptableModule
    {
        public override void Setup(ModuleSetup module)
        {
        }

        public override Task Install(Resolver resolver) => Task.CompletedTask;
    }
}
