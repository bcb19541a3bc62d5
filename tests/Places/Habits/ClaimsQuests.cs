using System.Numerics;

namespace Grellix.Tests;

/// <summary>Takes what quests pay, as soon as one can be handed in.</summary>
public sealed class ClaimsQuests : PlayerHabit
{
    ConstructionsModel constructions = null!;
    QuestGiversModel givers = null!;
    HeroesModel heroes = null!;

    public override Vector3? Goal => Giver?.Pos;

    ConstructionModel? Giver => constructions.LocationValues.Find(building =>
        givers.Get(building.Key) is { Notice: QuestNotice.CanFinish, Quest: { } quest } && Game.Get<QuestGoalsModel>().Get(quest.QuestKey).CanFinish);

    protected override void Begin()
    {
        constructions = Game.Get<ConstructionsModel>();
        givers = Game.Get<QuestGiversModel>();
        heroes = Game.Get<HeroesModel>();
    }

    /// <summary>Two taps: the sign, then the card, which closes the menu. One card alone is larger, and has another button.</summary>
    public override bool Act()
    {
        if (World.Default.GetNavigatorState().Top.Name.StartsWith("quests_menu_", StringComparison.Ordinal)) return Player.Tap("Ready") || Player.Tap("Claim");
        return Giver is { } giver && Vector3.Distance(giver.Pos, heroes.LocationPlayer.Position) < giver.Radius && Player.Tap("Quests");
    }
}
