using System.Numerics;

namespace Grellix.Game;

/// <summary>Stands in a place once the bar at the top has counted that far.</summary>
public struct LandmarkComponent
{
    /// <summary>The stage with which it comes. Its text is "FOCUS_" and this.</summary>
    public string stage;
    public SceneObject target;

    /// <summary>How large it is for the camera. 0: as everything.</summary>
    public float focusScale;
}

/// <summary>Who enters the place finds what he has earned there. New ones appear when the camera shows them.</summary>
public sealed class LandmarkProvider : StandingProvider<LandmarkComponent>
{
    protected override void Initialize()
    {
        component.target.Active = App.Current!.Container.Get<ZoneLevelsModel>().Get(component.stage).IsUnlocked;
        Entity.Set(new PositionComponent { position = Transform.Position });
        if (component.focusScale > 0) Entity.Set(new FocusScaleComponent { scale = new Vector3(component.focusScale) });
    }
}
