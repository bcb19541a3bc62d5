namespace Grellix.Game.Tests;

public class RightMomentTests
{
    [Fact]
    public void Pages_open_by_themselves_once_he_rests_and_offers_only_to_who_has_just_bought() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("glade");
        place.App.Write(static data =>
        {
            var hero = data.Heroes.HeroByGuid["player"];
            (hero.Position.Value, hero.Health.Value) = (new(-15, 0, 34), 40); // where he sells what he catches
        });
        place.Enter("scenes/Glade");
        var moment = place.System<RightMomentSystem>();
        place.Wait(3.1);
        Assert.False(moment.HasPause); // he may be about to tap the price on the sign beside him
        place.Wait(20);
        Assert.True(moment is { IsFree: true, MayExplain: false });
        place.Wait(160);
        Assert.True(moment is { MayExplain: true, MayAppear: true });

        Input.PointerDown(0, default); // he buys, and may go on
        place.Turn();
        Input.PointerUp(0, default);
        place.Wait(10);
        Assert.False(moment.HasPause);
        place.Wait(11);
        Assert.True(moment.MayExplain);

        place.Hold(KeyCode.D);
        place.Wait(5); // away from the sign
        Assert.False(moment.IsFree || moment.MayExplain);
        Input.KeyUp(KeyCode.D);
        place.Wait(0.6); // until the next key
        Assert.False(moment.IsFree);
        place.Wait(1);
        Assert.True(moment is { HasPause: true, MayExplain: false }); // he may only look around
        place.Wait(2);
        Assert.True(moment.MayExplain);

        Assert.True(place.World.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
        player.Set(new HeroIsFishingMarker { activeRods = [] });
        Run(0.2);
        place.Wait(5); // he stands and hunts
        Assert.False(moment.HasPause);
        player.Remove<HeroIsFishingMarker>();
        place.Wait(2.5); // and looks for the next one
        Assert.False(moment.HasPause);
        place.Wait(0.7);
        Assert.True(moment.HasPause);

        Assert.False(moment.MayOffer); // whoever merely stands may be reading
        place.World.PublishNextFrame(new OnPurchaseSuccessEventData("Crystal_Pack_1", StoreItemType.IapPurchase));
        place.Wait(2);
        Assert.True(moment.MayOffer);
        Run(0.2);
        place.Wait(5); // he has gone on
        Assert.False(moment.MayOffer);

        moment.Offered();
        place.Wait(300);
        Assert.True(moment is { IsFree: true, MayExplain: false });

        void Run(double seconds)
        {
            place.Hold(KeyCode.D);
            place.Wait(seconds);
            Input.KeyUp(KeyCode.D);
        }
    });

    /// <summary>A reward that he has claimed without waiting for its page comes when he is back, and so does the button of an offer.</summary>
    [Fact]
    public void Nothing_comes_between_two_catches_nor_to_who_looks_at_what_he_has_just_built() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("glade");
        place.Enter("scenes/Glade");
        var moment = place.System<RightMomentSystem>();
        place.Wait(160);
        Assert.True(moment is { MayAppear: true, IsFree: true });
        moment.Built();
        place.Wait(28);
        Assert.False(moment.MayAppear || moment.IsFree);
        place.Wait(3);
        Assert.True(moment is { MayAppear: true, IsFree: true, MayReward: true });

        Assert.True(place.World.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
        player.Set(new HeroIsFishingMarker { activeRods = [] });
        place.Hold(KeyCode.D);
        place.Wait(0.2);
        Input.KeyUp(KeyCode.D);
        player.Remove<HeroIsFishingMarker>();
        place.Wait(10); // he looks for the next one
        Assert.True(moment is { IsOut: true, MayReward: false });
        place.Wait(6);
        Assert.True(moment is { IsOut: false, MayReward: true });
    });

    /// <summary>A flight answers his tap, but doesn't cut off what he has got.</summary>
    [Fact]
    public void The_flight_that_answers_a_claim_waits_until_its_reward_was_read() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("glade");
        place.Enter("scenes/Glade");
        var moment = place.System<RightMomentSystem>();
        place.Wait(10);
        place.System<CalmSystem>().Answer();
        moment.Rewarded(["quest"]);
        moment.SpokeOfReward();
        place.Wait(4.5);
        Assert.False(moment.MayShow);
        place.Wait(0.3);
        Assert.True(moment is { MayShow: true, MayFly: false });
    });

    /// <summary>Whoever goes there early is hardly ever at home. In the first hour the snow itself is new enough.</summary>
    [Theory]
    [InlineData(30, false)]
    [InlineData(60, true)]
    public void Missions_begin_in_the_snow_after_an_hour(int minutes, bool haveBegun) => WholeGame.Play([game =>
    {
        var snow = game.Get<ConstructionsModel>().Get("campfire_1").Pos;
        RoundWalk.Stand(snow with { Z = snow.Z - 30 });
        for (var minute = 0; minute < 12; minute++)
        {
            TestInterface.Turn(60 * 60);
            if (game.App.Navigator is { Count: > 1 }) game.App.FlowContext.RootNavigator.Pop(); // whoever comes to him fills the load, or brings a level
        }

        Assert.Equal(haveBegun, game.Get<DailyMissionsModels>().GetFirstAvailable()!.DidFeatureOpen);
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).With("upgrades", 11).Played(minutes).With(static data => data.DailyMissionsData.Lookup.GetOrCreate("missions", out _).IsLocalEventFirstOpen.Value = false));

    /// <summary>He hunts and buys without a rest, and helpers take his load. What he has earned comes all the same.</summary>
    [Fact, Trait("Pace", "hours"), Trait("Minutes", "20")]
    public void Who_never_rests_meets_the_missions_within_twenty_minutes() => WholeGame.Play([static game =>
    {
        var (programmes, player) = (game.Get<DailyMissionsModels>(), new SimulatedPlayer(game) { DoesMissions = true });
        for (var minute = 0; minute < 20 && programmes.GetFirstAvailable()?.DidFeatureOpen != true; minute++) player.Play(60);
        Assert.True(programmes.GetFirstAvailable()?.DidFeatureOpen);
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).With("upgrades", 11));
}
