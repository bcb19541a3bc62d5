using System.Numerics;

namespace Grellix.Tests;

/// <summary>Asks for new quests, and takes what they pay as soon as one can be handed in.</summary>
public sealed class ClaimsQuests : PlayerHabit
{
    /// <summary>So long he reads.</summary>
    const float SecondsToRead = 1;

    const int MostTries = 20;

    ConstructionsModel constructions = null!;
    QuestGiversModel givers = null!;
    QuestGoalsModel goals = null!;
    HeroesModel heroes = null!;
    GuidanceModel line = null!;
    double opened;
    int tries;

    public override Vector3? Goal => Giver?.Pos;

    /// <summary>He has come to hand it in, but it counts only once it is unloaded.</summary>
    public override bool WantsHome => Giver is { } giver && IsAt(giver) && givers.Get(giver.Key) is { Notice: QuestNotice.CanFinish, Quest: { } quest } && !goals.Get(quest.QuestKey).CanFinish;

    /// <summary>Of several first the one to whom the line leads: a home has no other button for what is done.</summary>
    ConstructionModel? Giver => constructions.LocationValues.FindAll(building =>
        givers.Get(building.Key) is { Notice: QuestNotice.CanFinish or QuestNotice.CanStart, Quest: { } quest } && quest.IsReachableByPlayer()).MaxBy(building => building.Key == line.Target?.Building);

    /// <summary>The button is there before, too.</summary>
    bool IsDone => Giver is { } giver && givers.Get(giver.Key) is { Notice: QuestNotice.CanFinish, Quest: { } quest } && goals.Get(quest.QuestKey).CanFinish;

    protected override void Begin()
    {
        constructions = Game.Get<ConstructionsModel>();
        givers = Game.Get<QuestGiversModel>();
        goals = Game.Get<QuestGoalsModel>();
        heroes = Game.Get<HeroesModel>();
        line = Game.Get<GuidanceModel>();
    }

    /// <summary>Two taps: the sign, then the card, which closes the menu. What he carries for it has to be unloaded first.</summary>
    public override bool Act()
    {
        var pages = World.Default.GetNavigatorState();
        if (pages.Top.Name.StartsWith("quests_menu_", StringComparison.Ordinal))
        {
            if (++tries % MostTries == 0) return Player.Tap("×"); // what is done was another giver's, and its button stands below the page
            return Player.Tap("Ready") || (IsDone && (Player.Tap("Complete") || Player.Tap("Repair") || Player.Tap("Claim"))) || Leave();
        }

        tries = 0;
        if (pages.Count > 1) return false;
        opened = Clock.Time;
        if (line.Next is { IsClaim: true } && QuestReworkToastWidget.GlobalKey.Current is { CanTake: true }) return Player.Tap("Toast"); // wherever he is
        return Giver is { } giver && IsAt(giver)
            && (givers.Get(giver.Key).Notice == QuestNotice.CanStart || IsDone) && (Player.Tap("Quest giver") || (QuestReworkToastWidget.GlobalKey.Current is { CanTake: true } && Player.Tap("Toast"))); // at a home the line pays
    }

    bool IsAt(ConstructionModel giver) => Vector3.Distance(giver.Pos, heroes.LocationPlayer.Position) < giver.Radius;

    /// <summary>Then what he has read about begins.</summary>
    bool Leave()
    {
        if (Clock.Time < opened + SecondsToRead) return false;
        Input.KeyDown(KeyCode.Escape);
        Frame.Turn(PlayedPlace.Step);
        Input.KeyUp(KeyCode.Escape);
        return true;
    }
}
