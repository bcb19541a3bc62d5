using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;

namespace Grellix.Framework;

/// <summary>The running application: services, saved game, and whatever commands and flows go on.</summary>
public sealed partial class App
{
    [ThreadStatic] static App? current;

    object?[] handlers = [];

    public App(string platform)
    {
        Platform = platform;
        FlowContext = new FlowContext(this);
        CommandContext = new CommandContext(this);
    }

    /// <summary>The application of this thread. Tests have one each.</summary>
    [AllowNull]
    public static App Current
    {
        get => current ?? throw new InvalidOperationException("No application runs on this thread");
        set => current = value;
    }

    public string Platform { get; set; }

    public ServicesContainer Container { get; } = new();

    /// <summary>The navigator of all pages. Not yet there when the start begins.</summary>
    public NavigatorState? Navigator { get; private set; }

    public IUserDataService UserDataService { get; private set; } = new EmptyUserDataService();

    public FlowContext FlowContext { get; }

    internal CommandContext CommandContext { get; }

    /// <summary>Tests make a handler or runner when it is needed for the first time.</summary>
    internal Func<Type, object?>? MakeMissingHandler { get; init; }

    public void SetNavigator(NavigatorState navigator) => Navigator = navigator;

    public void SetUserDataService(IUserDataService service) => UserDataService = service;

    /// <summary>The registered handler or runner of this contract, if there is one. Each contract has a place of its own, so nothing is looked up.</summary>
    internal TContract? FindHandler<TContract>() where TContract : class
    {
        var place = HandlerPlace<TContract>.Number;
        if (place < handlers.Length && handlers[place] is { } handler) return (TContract)handler;
        if (MakeMissingHandler?.Invoke(typeof(TContract)) is not { } made) return null;
        Store(place, made);
        return (TContract)made;
    }

    bool TryRegister(Type openContract, object handler, params Type[] arguments)
    {
        Type contract;
        try
        {
            contract = openContract.MakeGenericType(arguments);
        }
        catch (ArgumentException)
        {
            return false;
        }

        if (!contract.IsInstanceOfType(handler)) return false;
        Store(HandlerPlaces.Of(contract), handler);
        return true;
    }

    void Store(int place, object handler)
    {
        if (place >= handlers.Length) Array.Resize(ref handlers, Math.Max(place + 1, handlers.Length * 2));
        handlers[place] = handler;
    }

    static class HandlerPlaces
    {
        static readonly ConcurrentDictionary<Type, int> places = [];
        static int count;

        public static int Of(Type contract) => places.GetOrAdd(contract, _ => Interlocked.Increment(ref count) - 1);
    }

    static class HandlerPlace<TContract>
    {
        public static readonly int Number = HandlerPlaces.Of(typeof(TContract));
    }
}
