namespace Grellix.Game;

/// <summary>Covers everything, as between two places.</summary>
public sealed record FadeOutWidget : Widget;

/// <summary>The same with a sign that something goes on.</summary>
public sealed record LoadingScreenWidget : Widget;

public interface IFadeOutState : IViewState;

public sealed class FadeOutState : ViewState<FadeOutWidget>, IFadeOutState
{
    public override string View => UiConstants.Views.FadeOut;
}

public sealed class LoadingScreenState : ViewState<LoadingScreenWidget>, IFadeOutState
{
    public override string View => UiConstants.Views.LoadingScreen;
}

public sealed class FadeOutView : AutoView<IFadeOutState>;
