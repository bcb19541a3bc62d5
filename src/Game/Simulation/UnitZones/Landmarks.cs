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

/// <summary>Whoever stands before one for the first time reads what he has from it.</summary>
public sealed class LandmarkSystem(World world, HeroesModel heroes, GamePropertiesModel properties) : GameSystem
{
    /// <summary>The tree stands in its pond.</summary>
    const float Nearby = 24;

    const double SecondsToStand = 0.5;

    readonly Filter landmarks = world.Filter.With<LandmarkComponent>().Build();

    /// <summary>Those that he knows already.</summary>
    readonly HashSet<string> known = [];

    public override void Update(float dt)
    {
        if (heroes.LocationPlayerOrNone is not { IsDead: false } hero || world.System<CalmSystem>().RestSeconds < SecondsToStand) return;
        foreach (var entity in landmarks)
        {
            var (stage, target) = (entity.Get<LandmarkComponent>().stage, entity.Get<LandmarkComponent>().target);
            if (known.Contains(stage) || !target.Active || Vector3.Distance(entity.Get<PositionComponent>().position with { Y = 0 }, hero.Position with { Y = 0 }) > Nearby) continue;
            if (!world.System<RightMomentSystem>().MayAnswer) return;
            BoolGamePropertyName isExplained = $"Explained_{stage}";
            if (!properties.Get(isExplained))
            {
                world.PublishNextFrame(new UINotificationMessageEventData($"FOCUS_{stage}"));
                world.Execute(new SetBoolGamePropertyCommand(isExplained, true));
            }

            known.Add(stage);
        }
    }
}
