using Grellix.Engine.Templates;

namespace Grellix.Engine;

/// <summary>The state of a widget that places others. It has no template: it makes its element itself.</summary>
public abstract class LayoutState<TWidget> : ViewState<TWidget>, IElementState where TWidget : Widget
{
    public sealed override string? View => null;

    /// <summary>Makes the element, and has it follow the widget as long as the scope lasts.</summary>
    protected abstract Element MakeElement(ViewScope scope);

    IStateView IElementState.MakeView(ViewScope scope) => new LayoutView(this, MakeElement(scope));

    /// <summary>A place for one child.</summary>
    private protected static Slot Hold(ViewScope scope, Func<WidgetState> child)
    {
        var slot = new Slot { stretches = true };
        var panel = new ViewPanel(slot, scope);
        scope.Follow(() => panel.Render(child()));
        return slot;
    }

    /// <summary>Keeps a place in the element for each child, in their order. Those that stay aren't touched.</summary>
    /// <param name="scope">How long.</param>
    /// <param name="into">The element.</param>
    /// <param name="children">The children.</param>
    /// <param name="popsIn">Whether those that come later grow into their places.</param>
    private protected static void Hold(ViewScope scope, Element into, ChildrenHolder children, bool popsIn = false)
    {
        var isFirst = true;
        var places = new Dictionary<WidgetState, (Slot Slot, LifetimeController Lifetime)>();
        scope.Follow(() =>
        {
            var states = children.States;
            using var untracked = Reactive.Untracked();
            if (places.Count > 0)
            {
                var kept = states.ToHashSet();
                foreach (var (state, place) in places)
                {
                    if (kept.Contains(state)) continue;
                    into.Remove(place.Slot);
                    place.Lifetime.End();
                    places.Remove(state);
                }
            }

            for (var i = 0; i < states.Count; i++)
            {
                if (!places.TryGetValue(states[i], out var place))
                {
                    place = (new Slot { stretches = true, Key = states[i].CurrentWidget.Key }, scope.Lifetime.CreateNested());
                    places.Add(states[i], place);
                    new ViewPanel(place.Slot, scope.Inner(place.Lifetime.Lifetime)).Render(states[i]);
                }

                // One that went further down makes way, so that its neighbours stay as they are.
                if (i + 1 < into.children.Count && into.children[i + 1] == place.Slot) into.Insert(into.children.Count - 1, into.children[i]);
                if (i >= into.children.Count || into.children[i] != place.Slot)
                {
                    var isNew = place.Slot.Parent is null;
                    into.Insert(i, place.Slot);
                    if (isNew && popsIn && !isFirst) place.Slot.PopIn();
                }
            }

            isFirst = false;
        });
    }

    sealed class LayoutView(LayoutState<TWidget> state, Element element) : IStateView
    {
        public Element Element => element;

        public bool Fits(IViewState other) => other == state;

        public void SetSource(IViewState source)
        {
        }

        public void Unmount()
        {
        }
    }
}
