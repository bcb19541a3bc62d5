using System.Numerics;

namespace Grellix.Game;

/// <summary>Ends a quest as soon as the creature stands beside what it is to lift.</summary>
public sealed class LiftingSystem(World world, QuestsModel quests, QuestGoalsModel goals, HeroesModel heroes, JoystickInputSystem stick) : GameSystem
{
    /// <summary>Whoever only changes direction would cut the film at its first picture, and never see what he has come for.</summary>
    const double SecondsToStand = 0.4;

    double steeredAt;
    List<QuestModel> all = [];

    public override void Wake() => all = quests.AllValues.FindAll(static quest => quest.LiesAt.HasValue);

    public override void Update(float dt)
    {
        if (Steering.IsHeld || stick.IsSteering || App.Current.Navigator is { Count: > 1 }) steeredAt = Clock.Time;
        if (Clock.Time < steeredAt + SecondsToStand) return;
        foreach (var quest in all)
        {
            if (quest.IsFinished || heroes.LocationPlayerOrNone is not { IsDead: false } hero || hero.Def.location != quest.Location) continue;
            if (Vector3.Distance(hero.Position with { Y = 0 }, quest.LiesAt!.Value) > QuestModel.LiftingReach || !goals.Get(quest.QuestKey).CanFinish) continue;
            world.Claim(quest.QuestKey);
        }
    }
}
