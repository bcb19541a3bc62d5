using System.Numerics;
using System.Reflection;
using Button = Grellix.Engine.Templates.Button;
using Element = Grellix.Engine.Templates.Element;
using ElementLayer = Grellix.Engine.Templates.ElementLayer;
using Picture = Grellix.Engine.Templates.Picture;
using Text = Grellix.Engine.Templates.Text;
using SkiaSharp;

namespace Grellix.Game.Tests;

/// <summary>The interface of a test's application, with the game's own templates and without a window. States are made by injection, as in the game.</summary>
public sealed class TestInterface
{
    /// <param name="app">The application.</param>
    /// <param name="get">Makes its services.</param>
    public TestInterface(App app, Func<Type, object> get)
    {
        StateProvider.Shared.Clear();
        foreach (var type in new[] { typeof(App), typeof(UiConstants), typeof(TestInterface) }.SelectMany(static one => CodeScan.ClassesOf<WidgetState>(one.Assembly)))
            if (AppResolverExtensionForStateProvider.WidgetOf(type) is { } widget)
                StateProvider.Shared.Register(widget, () => Make(type, get));
        LocalizationService.Configure(Assets.Find<LocalizationPage>("Localizations").Select(Assets.Load<LocalizationPage>));

        var key = new GlobalKey<NavigatorState>();
        var first = new PageRoute(new RouteSettings("first", ModalType.FullScreen), static _ => new EmptyWidget());
        Layer = new WidgetApp(new NavigatorWidget(first) { Key = key }, Lifetime.Eternal).Layer;
        Frame.Turn(0.02);
        Navigator = key.Current!;
        app.SetNavigator(Navigator);
    }

    public NavigatorState Navigator { get; }

    public ElementLayer Layer { get; }

    /// <summary>Shows a widget on a page of its own and gives its state.</summary>
    public TState Show<TState>(Widget widget) where TState : WidgetState
    {
        var key = new GlobalKey<TState>();
        widget.Key = key;
        Navigator.Push(new PageRoute(new RouteSettings("test"), _ => widget));
        Turn(2);
        return key.Current!;
    }

    public static void Turn(int frames = 30)
    {
        for (var i = 0; i < frames; i++) Frame.Turn(1 / 60d);
    }

    /// <summary>No line says what a button is for, which would keep other things waiting.</summary>
    public static void KnowButtons()
    {
        foreach (var button in Enum.GetValues<HudButton>()) World.Default.Execute(new SetBoolGamePropertyCommand(NewButtons.MarkOf(button), true));
    }

    /// <summary>Waits for what has this name or caption. What is worked out beside the game takes longer on a busy machine.</summary>
    public static void Await(string text)
    {
        for (var i = 0; ScreenLayers.Find(text) is null; i++)
        {
            if (i == 2000) throw new InvalidOperationException($"'{text}' doesn't come; on top is {App.Current.Navigator?.Top.Name}");
            if (i > 1000) Thread.Sleep(10); // most of what comes late waits for its moment, not for the machine
            Turn(1);
        }

        Turn(30);
    }

    /// <summary>It comes with news, and those wait for a quiet moment: whoever stands among animals hunts. Who knows the page finds it there also if nothing can be taken.</summary>
    internal static void AwaitTab(WholeGame game, TaskTab tab)
    {
        World.Default.Execute(new SetBoolGamePropertyCommand(tab == TaskTab.Ranks ? GameProperties.Booleans.RanksSeen : GameProperties.Booleans.MissionsSeen, true));
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey).Pos - 24 * Vector3.UnitZ);
        for (var i = 0; i < 6000 && !game.Get<TaskPages>().Has(tab); i++) Turn(1);
    }

    /// <summary>Opens the page behind the button of the quests, as soon as there is one, and there this tab.</summary>
    internal static void OpenTab(WholeGame game, TaskTab tab)
    {
        AwaitTab(game, tab);
        Await("rootRect");
        Tap("rootRect");
        Await($"{tab} tab");
        Tap($"{tab} tab");
    }

    /// <summary>It comes with the crabs' hut, and introduces itself.</summary>
    public static void TakeFirstCrab()
    {
        const string words = "A crab that carries your load home! It comes once you carry enough.";
        Await("Collect");
        Tap("Collect");
        Await(words);
        Turn(60);
        Tap(words);
        Turn(180);
    }

    /// <summary>What he has earned before comes page by page.</summary>
    public static void CollectAll()
    {
        for (var calm = 0; calm < 5; calm++)
        {
            Turn(60);
            if (ScreenLayers.Find("Collect") is null) continue;
            Tap("Collect");
            calm = 0;
        }
    }

    /// <summary>Taps what has this name or caption.</summary>
    public static void Tap(string text)
    {
        var place = ScreenLayers.Find(text) ?? throw new InvalidOperationException($"There is no '{text}' on the screen");
        Tap(new Vector2(place.MidX, place.MidY));
    }

    public static void Tap(Vector2 point)
    {
        Input.PointerDown(0, point);
        Turn(2);
        Input.PointerUp(0, point);
        Turn(2);
    }

    /// <summary>The button with this caption.</summary>
    internal static Button ButtonOf(string text)
    {
        return ScreenLayers.All.OfType<ElementLayer>().Select(static layer => layer.Root).SelectMany(All).OfType<Button>().First(button => All(button).Any(part => part is Text caption && caption.Says(text)));

        static IEnumerable<Element> All(Element element) => element.IsShown ? element.children.SelectMany(All).Prepend(element) : [];
    }

    /// <summary>All that is seen of an element, by the names of what it stands in.</summary>
    internal static IEnumerable<(string Name, SKRect Box)> Painted(Element element, string path = "")
    {
        if (!element.IsShown || element.Opacity < 0.1f || element.name is "Joystick" or "FreezingEffect" or "DamageEffect") yield break;
        if (element.name.Length > 0) path += $"{element.name}/";
        if (element is Text or Picture or Grellix.Engine.Templates.Bar || element.IsSolid || element.name.StartsWith("part ", StringComparison.Ordinal))
        {
            var (from, to) = (element.ToCanvas(default), element.ToCanvas(new Vector2(element.Bounds.Width, element.Bounds.Height)));
            yield return (path, new SKRect(from.X, from.Y, to.X, to.Y));
        }

        foreach (var child in element.children)
            foreach (var below in Painted(child, path))
                yield return below;
    }

    /// <summary>For looking at it.</summary>
    public static void Save(string file)
    {
        using var surface = SKSurface.Create(new SKImageInfo(540, 960));
        ScreenLayers.Resize(540, 960);
        Turn(2);
        surface.Canvas.Clear(new SKColor(0x8e, 0xd0, 0x81));
        ScreenLayers.Paint(surface.Canvas);
        using var data = surface.Snapshot().Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(file, data.ToArray());
    }

    static WidgetState Make(Type type, Func<Type, object> get)
    {
        var constructor = Injection.ConstructorOf(type);
        var state = (WidgetState)constructor.Invoke(BindingFlags.DoNotWrapExceptions, null, [.. constructor.GetParameters().Select(parameter => get(parameter.ParameterType))], null);
        foreach (var field in Injection.FieldsOf(type)) field.SetValue(state, get(field.FieldType));
        return state;
    }
}
