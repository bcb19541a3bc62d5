using System.Numerics;

namespace Grellix.Game;

/// <summary>Ends a quest as soon as the creature stands beside what it is to lift.</summary>
public sealed class LiftingSystem(World world, QuestsModel quests, QuestGoalsModel goals, HeroesModel heroes) : GameSystem
{
    List<QuestModel> all = [];

    public override void Wake() => all = quests.AllValues.FindAll(static quest => quest.LiesAt.HasValue);

    public override void Update(float dt)
    {
        foreach (var quest in all)
        {
            if (quest.IsFinished || heroes.LocationPlayerOrNone is not { IsDead: false } hero || hero.Def.location != quest.Location) continue;
            if (Vector3.Distance(hero.Position with { Y = 0 }, quest.LiesAt!.Value) > QuestModel.LiftingReach || !goals.Get(quest.QuestKey).CanFinish) continue;
            if (Steering.IsHeld || App.Current.Navigator is { Count: > 1 }) continue; // he is to see it
            world.Claim(quest.QuestKey);
        }
    }
}
