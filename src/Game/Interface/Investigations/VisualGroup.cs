/*
 * Provides two passive pieces for the list of research, a group's name and a background, whose
 * states only hand a template, and for the group its key, to views without logic.
 */
namespace Grellix.Game;

/// <summary>The name above a group of rows.</summary>
public sealed record VisualGroupWidget(string GroupKey) : Widget
{
    /// <summary>
    /// Can be replaced by another template, which VisualGroupState passes on; the background's is
    /// fixed.
    /// </summary>
    public string View { get; set; } = UiConstants.Views.Upgrades.VisualGroup;
}

public interface IVisualGroupState : IViewState
{
    string GroupKey { get; }
}

public sealed class VisualGroupState : ViewState<VisualGroupWidget>, IVisualGroupState
{
    public override string View => Widget.View;

    public string GroupKey => Widget.GroupKey;
}

public sealed class VisualGroupView : AutoView<IVisualGroupState>;

/// <summary>Lies behind the rows of research.</summary>
public sealed record BgWidget : Widget;

public interface IBgState : IViewState;

public sealed class BgState : ViewState<BgWidget>, IBgState
{
    public override string View => UiConstants.Views.Upgrades.Bg;
}

public sealed class BgView : AutoView<IBgState>;
