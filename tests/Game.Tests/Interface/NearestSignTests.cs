/*
 * Checks which building's sign is open when the player stands near several, and what the quest
 * guide says of lands. RoundWalk.Stand puts him at a point of the map, frames are turned until the
 * signs have settled, and the result is read from the texts on the screen or from the
 * OpenSignMarker on the buildings. Where the line of the quest matters, tests set
 * QuestPointerTargetMarker on a building themselves. The points belong to the map: if a building
 * moves, they have to move too.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

public sealed class NearestSignTests
{
    /// <summary>They stand beside each other on the second islet.</summary>
    [Theory]
    [InlineData(252, -66, "Tide gate", "Wall of weaknesses")]
    [InlineData(247, -63, "Tide gate", "Wall of weaknesses")]
    [InlineData(240, -52, "Wall of weaknesses", "Tide gate")]
    [InlineData(247, -44, "Wall of weaknesses", "Tide gate")]
    public void Of_a_gate_and_a_building_the_nearer_one_speaks(float east, float north, string speaks, string isSilent) => WholeGame.Play([game =>
    {
        // Rewards that wait and open pages would lie over the signs. The list is copied first, as
        // opening a drop takes it out of the dictionary.
        foreach (var queued in game.Data.Drops.Dict.ToList()) World.Default.Execute(new OpenDropCommand(queued.Guid));
        game.App.FlowContext.RootNavigator.PopToFirst();
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true)); // he holds nobody
        RoundWalk.Stand(new(east, 0, north));
        TestInterface.Turn(300);
        Assert.NotNull(ScreenLayers.Find(speaks));
        Assert.Null(ScreenLayers.Find(isSilent));
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")));

    /// <summary>He has just sold at the nest from afar, and the spring is nearer. Once he has paid, the line may lead to the spring while his finger is still on the nest's price.</summary>
    [Fact]
    public void That_one_speaks_to_which_the_line_has_led_until_he_goes_on() => WholeGame.Play([static _ =>
    {
        TestInterface.Turn(60);
        var (nest, spring) = (Find(ConstructionModel.HomeKey), Find("spring"));
        // The marker makes the nest the target of the line without any quest having to lead there.
        nest.Set(new QuestPointerTargetMarker { picture = "" });
        Assert.Equal(ConstructionModel.HomeKey, Come());
        nest.Remove<QuestPointerTargetMarker>();
        spring.Set(new QuestPointerTargetMarker { picture = "" });
        TestInterface.Turn(60);
        // The line now leads to the spring, but he hasn't moved, so the nest keeps its sign. Only
        // going away and coming back, as Come does, gives the spring its turn.
        Assert.Equal(ConstructionModel.HomeKey, FindOpen());
        Assert.Equal("spring", Come());

        static string Come()
        {
            // He is put elsewhere for half a second first, so that he arrives anew even if he
            // stood at the second point before.
            RoundWalk.Stand(new(-22, 0, -34));
            TestInterface.Turn(30);
            RoundWalk.Stand(new(-43, 0, 7));
            TestInterface.Turn(240); // he has hunted
            return FindOpen();
        }

        // A missing building fails here with its key, and isn't mistaken for a wrong sign later.
        static Entity Find(string key) => World.Default.System<ConstructionGeneratorSystem>().TryFind(key, out var building) ? building : throw new InvalidOperationException(key);
        // The key of a building whose sign is open, or an empty string if there is none.
        static string FindOpen() => World.Default.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Build().TryFirst(out var building) ? building.Get<ConstructionComponent>().model.Key : "";
    }], content: "", beginning: new Beginning().With("upgrades", 3).Owning(60, "Money"));

    /// <summary>The line leads to the spring. The nest he sees only if he goes right up to it.</summary>
    [Theory]
    [InlineData(-39, 10, "spring")]
    [InlineData(-22, 13, "upgrades")]
    public void Where_the_line_leads_counts_as_some_steps_nearer(float east, float north, string speaks) => WholeGame.Play([_ =>
    {
        TestInterface.Turn(60);
        // A single & runs both searches whatever the first one finds, which also gives both
        // variables a value for the lines below.
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("spring", out var spring) & World.Default.System<ConstructionGeneratorSystem>().TryFind(ConstructionModel.HomeKey, out var nest));
        spring.Set(new QuestPointerTargetMarker { picture = "" });
        RoundWalk.Stand(new(east, 0, north));
        TestInterface.Turn(240);
        // Compared as a pair, so two open signs fail just as none does.
        Assert.Equal((speaks == "upgrades", speaks == "spring"), (nest.Has<OpenSignMarker>(), spring.Has<OpenSignMarker>()));
    }], content: "", beginning: new Beginning().With("upgrades", 3).Owning(5000, "Money"));

    [Fact]
    public void Whoever_leans_on_a_building_sees_the_sign_of_another_one_that_he_taps() => WholeGame.Play([static game =>
    {
        foreach (var queued in game.Data.Drops.Dict.ToList()) World.Default.Execute(new OpenDropCommand(queued.Guid));
        game.App.FlowContext.RootNavigator.PopToFirst();
        RoundWalk.Stand(new(211, 0, -84));
        TestInterface.Turn(300);
        // Before the tap the sign of the building he leans on must be open, or its absence later
        // would say nothing.
        Assert.NotNull(ScreenLayers.Find("Den"));
        var wall = Camera.Main!.ToViewport(new(235, 5, -59));
        // The viewport counts its height from the bottom and the tap from the top, so 0.25 becomes
        // 0.75 before it is scaled to the screen. The tap goes straight to BuildingMarks, and he
        // stays where he is.
        new BuildingMarks(World.Default, World.Default.System<ConstructionUiDynamicDataSystem>(), World.Default.System<PlayerNavAidSystem>(), game.Get<GuidanceModel>()).Tap(new Vector2(wall.X, 1 - wall.Y) * ScreenLayers.Size);
        TestInterface.Turn(60);
        Assert.Null(ScreenLayers.Find("Den"));
        Assert.NotNull(ScreenLayers.Find("Wall of weaknesses"));
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).KnowingSteps().With("level_boss", 1).With("medal_shop", 1));

    /// <summary>Scamps run about there.</summary>
    [Fact]
    public void Who_was_led_to_the_sledge_sees_its_sign_also_from_behind() => WholeGame.Play([static game =>
    {
        foreach (var queued in game.Data.Drops.Dict.ToList()) World.Default.Execute(new OpenDropCommand(queued.Guid));
        game.App.FlowContext.RootNavigator.PopToFirst();
        RoundWalk.Stand(new(-86, 0, 13));
        TestInterface.Turn(300);
        // The line must really lead to the sledge, as that is what this sign depends on.
        Assert.Equal("sledge", game.Get<GuidanceModel>().Target?.Building);
        Assert.NotNull(ScreenLayers.Find(LocalizationService.Localize("TELEPORT_TO_sledge")));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>Of Underroot nobody hears before he has been there.</summary>
    [Fact]
    public void The_list_says_in_which_land_a_quest_lies_if_it_is_another_one() => WholeGame.Play([static _ =>
    {
        RoundWalk.Stand(new(240, 0, -52));
        TestInterface.Turn(60);
        // From here both Frostcap and Home Island are other lands and get named. The empty text
        // for Quest_33 keeps Underroot unknown.
        Assert.Equal(("Go to Frostcap", "Go to Home Island", ""), (QuestGuide.LandOf("Quest_28"), QuestGuide.LandOf("Quest_9"), QuestGuide.LandOf("Quest_33")));
        RoundWalk.Stand(new(440, 0, 20));
        TestInterface.Turn(60);
        // Now he stands in the quest's own land, so there is nothing to say.
        Assert.Equal("", QuestGuide.LandOf("Quest_28"));
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")));
}
