using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>Beside a trigger: hears when the player's creature comes and goes.</summary>
public abstract class PlayerTrigger : Script, IContactListener
{
    public void Entered(Collider other)
    {
        if (other.Object.Tag == "Player") Switch(true);
    }

    public void Left(Collider other)
    {
        if (other.Object.Tag == "Player") Switch(false);
    }

    protected abstract void Switch(bool isInside);
}

/// <summary>Shows something while the player is near.</summary>
public sealed class SceneObjectActivator : PlayerTrigger
{
    public SceneObject objectToActivate = null!;

    protected override void Switch(bool isInside) => objectToActivate.Active = isInside;
}

/// <summary>Tells the animator beside it that the player is near.</summary>
public sealed class AnimationActivator : PlayerTrigger
{
    public string parameterName = "";

    protected override void Switch(bool isInside) => Object.Get<Animator>()?.SetFlag(parameterName, isInside);
}

/// <summary>When the player touches it, something sinks into the ground for good.</summary>
public sealed class GateTrigger : PlayerTrigger
{
    const float Depth = -50, Seconds = 0.5f;

    public SceneObject gate = null!;

    protected override void Switch(bool isInside)
    {
        if (!isInside) return;
        gate.Transform.MoveLocalAxisTo(Axis.Y, Depth, Seconds).OnCompleted(() => gate.Active = false);
        Object.Active = false;
    }
}

/// <summary>Shows an object as long as a flag among the game properties is set.</summary>
public sealed class BoolGamePropertySceneObjectActivity : Script
{
    public string property = "";
    public SceneObject obj = null!;
    public bool inverse;

    protected override void OnStarted()
    {
        var properties = World.Default.Get<GamePropertiesModel>();
        Reaction.On(Lifetime, () => properties.Get((BoolGamePropertyName)property) != inverse, isShown => obj.Active = isShown);
    }
}

/// <summary>Is there only while one of the features is on. Asked once.</summary>
public sealed class FeatureToggleObject : Script
{
    public List<string> featureNames = [];
    public bool invert;

    protected override void OnStarted()
    {
        var features = World.Default.Get<Features>();
        Object.Active = featureNames.Exists(name => features.IsEnabled(name)) != invert;
    }
}

/// <summary>Grows with a building, from what it is here to that and the change.</summary>
public sealed class ScaleByConstructionLevel : Script
{
    public string constructionKey = "";
    public Vector3 deltaScale, deltaPosition;

    protected override void OnStarted()
    {
        if (constructionKey.Length == 0) return;
        if (!World.Default.Get<ConstructionsModel>().TryGet(constructionKey, out var construction))
        {
            Log.Error($"{constructionKey} not found");
            return;
        }

        var (scale, position) = (Transform.LocalScale, Transform.LocalPosition);
        Reaction.On(Lifetime, () => construction.Lvl / (float)construction.MaxLvl, share =>
        {
            Transform.LocalScale = scale + deltaScale * share;
            Transform.LocalPosition = position + deltaPosition * share;
        });
    }
}

/// <summary>Writes a text of the chosen language on the label beside it.</summary>
public sealed class LocalizedTextWorldText : Script
{
    public string localizationKey = "";

    protected override void OnStarted()
    {
        var label = Object.Get<Label>()!;
        Reaction.On(Lifetime, () => LocalizationService.Localize(localizationKey), text => label.text = text);
    }
}
