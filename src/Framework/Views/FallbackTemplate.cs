/*
 * Puts together an element tree for a view out of its bindings and public fields. Make picks one
 * of three looks, sign, page or inset, then adds a row for each variable, controls for the events
 * and slots for the panel fields. The names tie it together: ViewFields.Fill finds the slots by
 * field name when the view is attached, and the texts and controls refer to variables and events
 * by theirs. The regular expressions at the end guess from a variable's name how to show its
 * value.
 */
using System.Reflection;
using System.Text.RegularExpressions;
using Grellix.Engine.Templates;

namespace Grellix.Framework;

/// <summary>Draws a view whose template nobody has made yet: all that it lists, with the styles of the game.</summary>
static partial class FallbackTemplate
{
    const float ReleaseSeconds = 0.8f;
    /// <summary>
    /// Fill makes one panel for each slot that it finds, so an array field filled from this tree
    /// has exactly this many panels.
    /// </summary>
    const int PanelsOfAnArray = 8;

    /// <param name="view">What is drawn.</param>
    /// <param name="state">Its first state, or nothing: then it stands alone.</param>
    public static Element Make(AutoView view, IViewState? state)
    {
        // Comparing with true turns the null of a missing state or path into false, so only a path
        // under ui/World/ makes a sign. Without a state the view is drawn as a page.
        var isSign = state?.View?.StartsWith("ui/World/", StringComparison.Ordinal) == true;
        var isPage = !isSign && (state is null || IsPage(state));
        var (variables, events) = (view.GetViewVariableBindings(), view.GetViewEventBindings());
        // The first event whose name starts with "close", in any case, moves to the heading. An
        // inset gets a heading only if there is such an event.
        var close = events.Select(static binding => binding.Evt.Name).FirstOrDefault(static name => name.StartsWith("close", StringComparison.OrdinalIgnoreCase));

        var card = new Column { style = new StyleNames(isSign ? "sign" : isPage ? "card" : "inset"), across = Alignment.Stretch, gap = isPage ? 28 : 12 };
        if (isPage) card.width = 940;
        if (isPage || close is not null) card.Add(Heading(view, isPage, close));

        Stack body = isPage ? new Scroll { gap = 18 } : new Column { gap = 10 };
        body.across = Alignment.Stretch;
        foreach (var binding in variables) body.Add(Show(binding.Variable));
        // Invokers run from the state to the template, so there is nothing to press for them. The
        // close event already has its button in the heading.
        foreach (var binding in events)
            if (binding is not AutoViewEventInvokerVoid && binding.Evt.Name != close)
                body.Add(Offer(binding.Evt));
        // Slots carry the exact field name, because Fill searches by it. Those of an array share
        // one name, since Fill gathers them with FindAll.
        foreach (var field in view.GetType().GetFields())
        {
            if (field.FieldType == typeof(ViewPanel)) body.Add(new Slot { name = field.Name });
            else if (field.FieldType == typeof(ViewPanel[]))
                for (var i = 0; i < PanelsOfAnArray; i++)
                    body.Add(new Slot { name = field.Name });
        }

        card.Add(body);
        // The empty type list finds only a public Release without parameters. The task isn't
        // awaited, so the card is returned at once.
        if (state is not null && view.GetType().GetMethod("Release", []) is { } release) Release(view, release).Forget();
        return card;
    }

    /// <summary>Whether it is all that a page shows. What darkens the world behind it doesn't count.</summary>
    static bool IsPage(IViewState state) =>
        (state as WidgetState)?.Context.WithinPage.All(static around => around is IOverlayState or not IViewState { View.Length: > 0 }) == true;

    static Row Heading(AutoView view, bool isPage, string? close)
    {
        var row = new Row { along = Alignment.Stretch };
        // For a class named ShopOfferView the title reads "Shop offer".
        row.Add(new Text { text = Words(view.GetType().Name.Replace("View", "")), style = new StyleNames(isPage ? "title" : "small") });
        if (close is null) return row;
        var button = new Button { name = "×", style = new StyleNames("close"), click = close };
        button.Add(new Picture { key = "close", height = 44 });
        row.Add(button);
        return row;
    }

    static Row Show(ViewVariable variable)
    {
        var row = new Row { along = Alignment.Stretch };
        row.Add(new Text { text = Words(variable.Name), style = new StyleNames("small") });
        var name = variable.Name;
        // The first case that fits wins, so the order counts. In the interpolated strings the
        // doubled braces leave one literal pair: for the name gold the text becomes "{gold}",
        // which the template fills in, or "{gold:time}" for a time. The toggle is inert because a
        // variable only shows a value and has no event to send a change.
        row.Add(variable switch
        {
            ViewVariableFlag => new Toggle { value = Bound<bool>(name), IsInert = true, width = 90, height = 46 },
            ViewVariableText when IsKey().IsMatch(name) => Key(name),
            ViewVariableFloat or ViewVariableInteger when IsTime().IsMatch(name) => new Text { text = $"{{{name}:time}}" },
            ViewVariableFloat when IsShare().IsMatch(name) => new Bar { value = Bound<float>(name), width = 260 },
            _ => new Text { text = $"{{{name}}}" },
        });
        return row;
    }

    /// <summary>
    /// The text is added in each case, the picture only if the name suggests one: title_key gives a
    /// text alone, hero_icon gives both.
    /// </summary>
    static Row Key(string name)
    {
        var row = new Row();
        if (HasPicture().IsMatch(name)) row.Add(new Picture { key = $"{{{name}}}", height = 52 });
        row.Add(new Text { key = $"{{{name}}}" });
        return row;
    }

    /// <summary>
    /// The value type of the event decides the control, as the control has to supply such a value.
    /// An event without a value, or with a type not listed, becomes a button; that carries its own
    /// label and so returns early, without a row.
    /// </summary>
    static Element Offer(ViewEvent evt)
    {
        Element control;
        switch (evt)
        {
            case ViewEvent<bool>: control = new Toggle { name = evt.Name, change = evt.Name }; break;
            case ViewEvent<string>: control = new Engine.Templates.Input { name = evt.Name, submit = evt.Name, width = 420 }; break;
            case ViewEvent<float>: control = new Slider { name = evt.Name, change = evt.Name }; break;
            case ViewEvent<int>: control = new Slider { name = evt.Name, change = evt.Name, most = 10 }; break;
            default:
                var button = new Button { click = evt.Name };
                button.Add(new Text { text = Words(evt.Name) });
                return button;
        }

        var row = new Row { along = Alignment.Stretch };
        row.Add(new Text { text = Words(evt.Name), style = new StyleNames("small") });
        row.Add(control);
        return row;
    }

    /// <summary>Effects end when their template says so. This one can't, so that none would ever go.</summary>
    static async Task Release(AutoView view, MethodInfo release)
    {
        await Wait.UnscaledSeconds(ReleaseSeconds);
        // The view may have left the screen during the wait, and then Release must not run on it.
        if (!view.ViewLifetime.IsEnded) release.Invoke(view, null);
    }

    static Bound<T> Bound<T>(string name) => new(default!, new ViewExpression(name));

    /// <summary>
    /// Makes a label from a name in camel or snake case: "openShop2Now" gives "Open shop2 now", and
    /// "primary_color" gives "Primary color". A name with nothing but underscores ends up empty,
    /// and the length check keeps words[0] from throwing on it.
    /// </summary>
    static string Words(string name)
    {
        var words = Border().Replace(name, " ").Replace('_', ' ').Trim();
        return words.Length == 0 ? "" : char.ToUpperInvariant(words[0]) + words[1..].ToLowerInvariant();
    }

    /// <summary>
    /// Matches the empty place between two characters, so Replace puts a space in without losing a
    /// letter. Runs of capitals are not split: "HUDPanel" stays in one piece.
    /// </summary>
    [GeneratedRegex("(?<=[a-z0-9])(?=[A-Z])")]
    private static partial Regex Border();

    [GeneratedRegex("key|icon|currency", RegexOptions.IgnoreCase)]
    private static partial Regex IsKey();

    /// <summary>
    /// Asked only of texts that IsKey has let through, so hero_key gets a picture and hero_name
    /// doesn't.
    /// </summary>
    [GeneratedRegex("icon|currency|unit|hero|skin|item|upgrade|construction|mine|card", RegexOptions.IgnoreCase)]
    private static partial Regex HasPicture();

    [GeneratedRegex("seconds|time|duration|remain|cooldown", RegexOptions.IgnoreCase)]
    private static partial Regex IsTime();

    /// <summary>
    /// Asked only of floats that IsTime hasn't claimed: cooldown_ratio is shown as a time, not as a
    /// bar.
    /// </summary>
    [GeneratedRegex("ratio|progress|percent|share|alpha|fill", RegexOptions.IgnoreCase)]
    private static partial Regex IsShare();
}
