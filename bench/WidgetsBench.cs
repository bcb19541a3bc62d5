/*
 * Checks that a frame with 300 unchanged sign widgets takes no bytes and builds nothing, and that
 * exchanging one sign builds only the new one. SignState counts its builds in a static field,
 * which Run sets back before each measurement.
 */
namespace Grellix.Bench;

static class WidgetsBench
{
    static int built;

    public static void Run()
    {
        Assets.Open(Assets.HomeFolder);
        StateProvider.Shared.Register(typeof(SignWidget), static () => new SignState());
        StateProvider.Shared.Register(typeof(PopupButtonWidget), static () => new ButtonState());
        var widgets = new List<Widget>();
        var signs = new Atom<IReadOnlyList<Widget>>(widgets);
        for (var i = 0; i < 300; i++) widgets.Add(new SignWidget($"Sign {i}") { Key = i });
        var lifetime = new LifetimeController();
        _ = new WidgetApp(new UnpositionedStackWidget { Source = signs }, lifetime.Lifetime);
        Turn();

        // Forgets the builds of the first frame, which made the signs.
        built = 0;
        Measure.AtMost(0, Measure.Bytes(Turn), "bytes a frame with 300 still widgets");
        Measure.AtMost(0, built, "widgets built for them");

        built = 0;
        for (var i = 0; i < 100; i++)
        {
            // The list stays at 300. Round i takes out the sign with key 150 - i, as the insertion
            // at 7 moves the others up, so no new sign is removed.
            widgets.RemoveAt(150);
            widgets.Insert(7, new SignWidget("new") { Key = 1000 + i });
            // The atom holds the same list object throughout, so a change inside it has to be
            // announced.
            signs.Invalidate();
            Turn();
        }

        Measure.AtMost(100, built, "widgets built while 100 of them are exchanged");
        lifetime.End();
    }

    static void Turn() => Frame.Turn(1 / 60.0);

    sealed record SignWidget(string Name) : Widget;

    sealed class SignState : BuildState<SignWidget>
    {
        protected override Widget Build(BuildContext context)
        {
            built++;
            return new PopupButtonWidget(Widget.Name);
        }
    }
}
