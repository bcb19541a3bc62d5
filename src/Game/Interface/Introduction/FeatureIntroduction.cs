/*
 * Shows a new feature's picture and texts, then lets the picture fly to the button that opens the
 * feature. The runner pushes the page with the flow's data, and the state passes that data from
 * the widget to the view. The first tap or key raises a flag in the state for one frame; the view
 * sees it in Update and starts the flight. Only when the flight has ended does the view show its
 * closing element, and a tap or key after that calls the widget's OnClose.
 */
using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>Introduces something new and shows which button opens it.</summary>
/// <param name="IconKey">Its picture, which flies to the button.</param>
/// <param name="HeaderTextLocalizationKey">Its name.</param>
/// <param name="DescriptionTextLocalizationKey">What it is for.</param>
/// <param name="ButtonTransform">The button.</param>
public readonly record struct FeatureIntroductionFlow(
    string IconKey, string HeaderTextLocalizationKey, string DescriptionTextLocalizationKey, Element? ButtonTransform) : IFlow;

public sealed class FeatureIntroductionFlowRunner : IFlowRunner<FeatureIntroductionFlow>
{
    public Task Execute(FlowContext context, FeatureIntroductionFlow flow) => NavigatorRoutes.PushFeatureIntroduction(
        context.RootNavigator, flow.IconKey, flow.HeaderTextLocalizationKey, flow.DescriptionTextLocalizationKey, flow.ButtonTransform);
}

public sealed record FeatureIntroductionWidget(string IconKey, string HeaderTextLocalizationKey, string DescriptionTextLocalizationKey, Element? ButtonTransform) : Widget
{
    public Action? OnClose { get; set; }
}

public interface IFeatureIntroductionState : IViewState
{
    string IconKey { get; }

    string HeaderTextLocalizationKey { get; }

    string DescriptionTextLocalizationKey { get; }

    /// <summary>For one frame: the picture shall set out now.</summary>
    bool RequestedPositionInterpolation { get; }

    bool HideText { get; }

    Element? ButtonTransform { get; }

    void TapToContinue();

    void TapToFinish();
}

public sealed class FeatureIntroductionState : ViewState<FeatureIntroductionWidget>, IFeatureIntroductionState
{
    /// <summary>
    /// Set once, a frame after the flight was requested, and never set back, so one state serves
    /// one showing.
    /// </summary>
    readonly Atom<bool> hideText = new(false);

    public override string View => UiConstants.Views.FeatureIntroduction.Window;

    public string IconKey => Widget.IconKey;

    public string HeaderTextLocalizationKey => Widget.HeaderTextLocalizationKey;

    public string DescriptionTextLocalizationKey => Widget.DescriptionTextLocalizationKey;

    public bool RequestedPositionInterpolation { get; private set; }

    public bool HideText => hideText.Value;

    public Element? ButtonTransform => Widget.ButtonTransform;

    public void TapToContinue() => SetOut().Forget();

    public void TapToFinish() => Widget.OnClose?.Invoke();

    /// <summary>Only the first tap counts.</summary>
    async Task SetOut()
    {
        // The flag covers the frame of the request and HideText all the time after it, so together
        // they shut out each later tap.
        if (RequestedPositionInterpolation || HideText) return;
        RequestedPositionInterpolation = true;
        // The flag has to outlast this frame so that the view's Update can see it. If it stayed up
        // longer, each further Update would start the flight again.
        await Wait.NextFrame();
        RequestedPositionInterpolation = false;
        hideText.Value = true;
    }
}

public sealed class FeatureIntroductionView : AutoView<IFeatureIntroductionState>
{
    /// <summary>Then a key that steers, or Escape, does what a tap does.</summary>
    const double SecondsToRead = 1.5;

    public Element featureImageTransform = null!, featureImageMaskTransform = null!, fingerImageTransform = null!, closeFeatureIntroGO = null!;
    /// <summary>
    /// Scaling and moving both take this long, so the picture reaches its final size as it arrives.
    /// </summary>
    public float animationDuration = 2;
    public Curve animationCurve = Curves.InOutCubic;
    double shownSince;

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("tap_to_continue", () => State.TapToContinue()),
        this.Event("tap_to_finish", () => State.TapToFinish()),
    ];

    protected override void Activate()
    {
        base.Activate();
        shownSince = Clock.RealTime;
        // GoOn takes closeFeatureIntroGO.IsShown as the sign that the flight is over, so it must
        // be hidden again at each activation.
        featureImageMaskTransform.IsShown = fingerImageTransform.IsShown = closeFeatureIntroGO.IsShown = false;
    }

    protected override void Update()
    {
        if (!HasState) return;
        // Shown at 10.0, a key at 11.5 still does nothing and one at 11.6 goes on. Taps come in
        // through the events and don't wait for this.
        if (Clock.RealTime - shownSince > SecondsToRead && (Steering.IsKeyPressed || Engine.Input.IsPressed(KeyCode.Escape))) GoOn();
        // Stands after GoOn: TapToContinue raises the flag before its first await, so a key starts
        // the flight in the same Update.
        if (State.RequestedPositionInterpolation) Fly();
    }

    void GoOn()
    {
        // During the flight neither branch applies: the text is hidden already and the closing
        // element isn't shown yet, so keys do nothing.
        if (!State.HideText) State.TapToContinue();
        else if (closeFeatureIntroGO.IsShown) State.TapToFinish();
    }

    void Fly()
    {
        // A button that is on no Layer counts as none. The picture then stays where it is, and the
        // page can be closed at once.
        if (State.ButtonTransform is not { Layer: not null } button)
        {
            Log.Error($"State.ButtonTransform is null on {Element.name}!!!");
            closeFeatureIntroGO.IsShown = true; // or nobody could leave
            return;
        }

        PointTo(featureImageMaskTransform, button);
        featureImageTransform.ScaleTo(Vector2.One, animationDuration);
        featureImageTransform.MoveTo(button.Position, animationDuration).With(animationCurve)
            .OnCompleted(() =>
            {
                closeFeatureIntroGO.IsShown = true;
                PointTo(fingerImageTransform, button);
            });
    }

    /// <summary>What was hidden has no place yet from which it could be moved.</summary>
    static void PointTo(Element pointer, Element button)
    {
        pointer.IsShown = true;
        pointer.Layer?.Update();
        pointer.Position = button.Position;
    }
}
