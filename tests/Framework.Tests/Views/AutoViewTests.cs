/*
 * Renders states into a ViewPanel and checks the text on screen and the order in which view and
 * state are called. The constructor builds a layer with one slot whose text is a template, and the
 * panel puts the view for a state there. PurseState and PurseView write each step into the shared
 * list of notes, which the tests compare. Changes show only after a frame, so Show renders and
 * turns one. Everything hangs on one lifetime, which Dispose ends.
 */
using Grellix.Engine.Templates;

namespace Grellix.Framework.Tests;

public sealed class AutoViewTests : IDisposable
{
    readonly LifetimeController lifetime = new();
    readonly List<string> notes = [];
    readonly ViewPanel panel;
    readonly ElementLayer layer;

    public AutoViewTests()
    {
        layer = new ElementLayer(0, lifetime.Lifetime);
        var slot = new Slot();
        slot.Add(new Text { name = "amount", text = "{amount}" });
        layer.Root.Add(slot);
        panel = new ViewPanel(slot, new ViewScope(lifetime.Lifetime, 0));
    }

    string Shown => ((Text)panel.View!.Element).Characters.ToString();

    public void Dispose() => lifetime.End();

    [Fact]
    public void A_view_that_gets_another_state_leaves_the_old_one_first()
    {
        Show(new PurseState("A", notes, 5));
        Assert.Equal(["activated A", "rendered A", "mounted A"], notes);
        Assert.Equal("5", Shown);
        var view = panel.View;
        notes.Clear();
        // Leaves a running fade and a turned element behind. The view is used again for the next
        // state, which must not inherit either.
        view!.Element.FadeTo(0, 9);
        view.Element.Turn = 90;

        var other = new PurseState("B", notes, 12345);
        Show(other);
        // The same state a second time must add no notes.
        Show(other);
        Assert.Same(view, panel.View);
        Assert.Equal(["unmounted A", "deactivated A", "activated B", "rendered B", "mounted B"], notes);
        Assert.Equal("12.3K", Shown);
        Assert.Equal((1, 0), (view.Element.Opacity, view.Element.Turn));

        notes.Clear();
        // Null takes the state away without putting another in its place.
        panel.Render((IViewState?)null);
        Frame.Turn(0.02);
        Assert.Equal(["unmounted B", "deactivated B"], notes);
    }

    /// <summary>Or somebody would see an amount that he never had.</summary>
    [Fact]
    public void What_an_adapter_makes_of_a_number_never_counts_from_that_of_another_state()
    {
        var (slot, text) = (new Slot(), new Text { text = "{whole}", parts = [new BigDoubleFormulaAdapter { name = "whole", expression = "FLOOR(amount)" }] });
        slot.Add(text);
        layer.Root.Add(slot);
        var counter = new ViewPanel(slot, new ViewScope(lifetime.Lifetime, 0));
        // Up from 5 to 900 and down to 70. Only one frame passes after each, so a number that
        // counted its way there would still be in between.
        foreach (var amount in (int[])[5, 900, 70])
        {
            counter.Render(new PurseState("A", notes, amount));
            Frame.Turn(0.02);
            Assert.Equal($"{amount}", text.Characters.ToString());
        }
    }

    [Fact]
    public void What_fails_in_one_place_leaves_the_rest_alive()
    {
        using var log = new LogCapture();
        var state = new PurseState("A", notes, 5) { Fails = { Value = true } };
        Show(state);
        Assert.Equal("", Shown);
        // Amount, Render and ViewMounted each meet the exception on their own, and none keeps the
        // others from being tried.
        Assert.Equal(3, log.Messages.Count()); // the value, the rendering, the mounting
        // Nobody renders again: the view has read the atom, so changing it is enough to repeat
        // what failed.
        state.Fails.Value = false;
        Frame.Turn(0.02);
        Assert.Equal("5", Shown);
        Assert.Contains("rendered A", notes);
    }

    [Fact]
    public void Properties_of_the_state_need_no_row()
    {
        var names = ((IViewSource)new ShelfView()).Variables;
        // The view's own variable comes first, then the properties of IShelfState with their names
        // in snake case. The list Jars gets none, nor do View and Size of the base interface or
        // Level, which only the class has.
        Assert.Equal(["width", "max_lvl", "is_full", "kind", "label"], names.Select(static variable => variable.Name));

        layer.Root.Add(new Slot { name = "shelf" });
        var slot = (Slot)layer.Root.Find("shelf")!;
        slot.Add(new Text { text = "{max_lvl} {label} {kind} {width}" });
        var shelf = new ViewPanel(slot, new ViewScope(lifetime.Lifetime, 0));
        var state = new ShelfState();
        shelf.Render((IViewState?)state);
        Frame.Turn(0.02);
        Assert.Equal("12 Jars Tall 40", ((Text)shelf.View!.Element).Characters.ToString());
        // MaxLvl reads this atom, so the text follows without another Render.
        state.Level.Value = 13;
        Frame.Turn(0.02);
        Assert.Equal("13 Jars Tall 40", ((Text)shelf.View!.Element).Characters.ToString());
    }

    [Theory]
    [InlineData("0", "0")]
    [InlineData("0.0123", "0.01")]
    [InlineData("1.999", "1.99")]
    [InlineData("-1.5", "-1.5")]
    [InlineData("0.57", "0.57")]
    [InlineData("2.1", "2.1")]
    [InlineData("150", "150")]
    [InlineData("1000", "1.00K")]
    [InlineData("1234", "1.23K")]
    [InlineData("45600000", "45.6M")]
    [InlineData("1e100", "10.0e99")]
    public void Amounts_are_shown_short(string amount, string shown)
    {
        var text = new TextBuilder();
        new ViewVariableBigDouble("").Write(text, BigDouble.Parse(amount));
        Assert.Equal(shown, text.ToString());
    }

    void Show(IViewState state)
    {
        panel.Render(state);
        Frame.Turn(0.02);
    }
}

interface IPurseState : IViewState
{
    BigDouble Amount { get; }

    string Name { get; }

    List<string> Notes { get; }
}

sealed class PurseState(string name, List<string> notes, double amount) : IPurseState
{
    public Atom<bool> Fails { get; } = new(false);

    public string View => "";

    public WidgetSize Size => default;

    public string Label => name;

    /// <summary>
    /// Throws while Fails is set. Label, Notes and ViewUnmounted avoid it, so a broken state can
    /// still be activated and left.
    /// </summary>
    public string Name => Fails.Value ? throw new InvalidOperationException("broken") : name;

    public List<string> Notes => notes;

    public BigDouble Amount => Fails.Value ? throw new InvalidOperationException("broken") : amount;

    public void ViewMounted() => notes.Add($"mounted {Name}");

    public void ViewUnmounted() => notes.Add($"unmounted {name}");
}

sealed class PurseView : AutoView<IPurseState>
{
    protected override AutoViewVariableBinding[] Variables => [this.Variable("amount", () => State.Amount, 7)];

    protected override void Activate()
    {
        base.Activate();
        State.Notes.Add($"activated {((PurseState)State).Label}");
    }

    protected override void Deactivate()
    {
        // Noted before the base class lets go, while State is still the one being left.
        State.Notes.Add($"deactivated {((PurseState)State).Label}");
        base.Deactivate();
    }

    protected override void Render()
    {
        base.Render();
        State.Notes.Add($"rendered {State.Name}");
    }
}

enum ShelfKind
{
    Small,
    Tall,
}

interface IShelfState : IViewState
{
    int MaxLvl { get; }

    bool IsFull { get; }

    ShelfKind Kind { get; }

    string Label { get; }

    List<string> Jars { get; }
}

sealed class ShelfState : IShelfState
{
    public Atom<int> Level { get; } = new(12);

    public string View => "";

    public WidgetSize Size => default;

    public int MaxLvl => Level.Value;

    public bool IsFull => false;

    public ShelfKind Kind => ShelfKind.Tall;

    public string Label => "Jars";

    public List<string> Jars => [];
}

sealed class ShelfView : AutoView<IShelfState>
{
    protected override AutoViewVariableBinding[] Variables => [this.Variable("width", static () => 40)];
}
