using System.Globalization;
using System.Numerics;

namespace Grellix.Game;

/// <summary>Tells that the creature has died, and what that costs.</summary>
public sealed record PlayerDeadScreenWidget : Widget
{
    public Action? OnRespawn { get; set; }
}

public interface IPlayerDeadScreenState : IViewState
{
    /// <summary>Who or what has knocked it out. Nothing: nobody knows any more.</summary>
    string Cause { get; }

    /// <summary>More health wouldn't help there.</summary>
    bool IsInFog { get; }

    /// <summary>How to get past the fog.</summary>
    string FogAdvice { get; }

    /// <summary>More of it would have helped, and the player can buy it now.</summary>
    bool IsHealthAdvised { get; }

    /// <summary>What to do next time, and how much more health the next level gives.</summary>
    string Advice { get; }

    /// <summary>More of it would have helped, and what it still takes to buy that. Nothing: he can buy it now, or never.</summary>
    string LaterAdvice { get; }

    /// <summary>The button that sells it is there.</summary>
    bool IsHealthOffered { get; }

    /// <summary>Whoever keeps moving is hardly hit, and he can't buy anything against the others now.</summary>
    bool HelpsToMove { get; }

    /// <summary>What it carried, as far as that is gone.</summary>
    WidgetState Lost { get; }

    bool HasLost { get; }

    /// <summary>What is still there: of what it has lost, all that was sold before, and of its load rare things, and those for a quest.</summary>
    string Kept { get; }

    /// <summary>How soon he has caught as much again. Nothing: nobody can say.</summary>
    string TimeToRegain { get; }

    /// <summary>Who leaves his circles isn't hurt, and that helps more than health.</summary>
    bool IsByGiant { get; }

    /// <summary>How to fight him, and what he has left.</summary>
    string GiantAdvice { get; }

    /// <summary>In another land it wakes at the raft.</summary>
    bool IsNearHome { get; }

    /// <summary>In Underroot that is his home.</summary>
    bool IsNearCocoon { get; }

    /// <summary>It wakes in another land, and can be brought back at once. Otherwise it is soon back on foot.</summary>
    bool CanReturn { get; }

    /// <summary>The name of the land where it fell.</summary>
    string WayBack { get; }

    /// <summary>The creature's picture, as it is dressed.</summary>
    string Face { get; }

    /// <summary>That one doesn't look dazed.</summary>
    bool IsDressed { get; }

    void Respawn();

    /// <summary>The same, and then rides back to the land where it fell.</summary>
    void Return();

    /// <summary>Shows where health is sold, once it is awake, and back if it can be.</summary>
    void BuyHealth();
}

public sealed class PlayerDeadScreenState : ViewState<PlayerDeadScreenWidget>, IPlayerDeadScreenState
{
    const int MostPerLine = 3;
    const double SecondsPerMinute = 60, Percent = 100;

    /// <summary>A giant who stands so near belongs to the fight.</summary>
    const float Sight = 60;

    readonly MinigamesModel minigames;
    readonly MinigamesSystem runs;
    readonly CurrenciesModel currencies;
    readonly List<Widget> lost;
    readonly ChildHolder lostPanel;

    [Inject] readonly World world = null!;
    [Inject] readonly HeroesModel heroes = null!;
    [Inject] readonly FogAreasModel fogAreas = null!;
    [Inject] readonly HeroSkinsModel skins = null!;
    [Inject] readonly LocationsModel locations = null!;
    [Inject] readonly TutorialsModel tutorials = null!;
    [Inject] readonly GamePropertiesModel properties = null!;
    [Inject] readonly PreyFinder prey = null!;
    [Inject] readonly TeleportsModel teleports = null!;
    [Inject] readonly ConstructionsModel constructions = null!;
    [Inject] readonly NextPurchase purchase = null!;

    TeleportModel? rideBack;

    public PlayerDeadScreenState(MinigamesModel minigames, MinigamesSystem runs, HeroesModel heroes, CurrenciesModel currencies)
    {
        (this.minigames, this.runs, this.currencies) = (minigames, runs, currencies);
        lost = [.. from carried in heroes.LocationPlayer.CurrentCurrencies where carried.Value >= 1 && currencies.Get(carried.Key).LoseOnDeath select new CurrencyCompactWidget(carried.Key, carried.Value, null)]; // it is still read when the creature has woken without it
        var kept = from carried in heroes.LocationPlayer.CurrentCurrencies
                   let own = currencies.Get(carried.Key)
                   let amount = own.LoseOnDeath ? own.Amount : carried.Value
                   where carried.Value >= 1 && amount >= 1
                   let sum = BigString.ToString(Amounts.RoundDown(amount))
                   select $"<sprite name={carried.Key}> {(own.LoseOnDeath ? sum : Amounts.Say(sum, carried.Key))}";
        Kept = string.Join(", ", kept) is { Length: > 0 } all ? Format("PLAYER_DEAD_KEPT", all) : "";
        lostPanel = Child(() => new GridFlowWidget { Children = lost, MostPerLine = MostPerLine, MainAlignment = Alignment.Center, CrossAlignment = Alignment.Center, MainSize = AxisSize.Greatest, CrossSize = AxisSize.Greatest, Gap = new(12, 8) });
    }

    public override string View => UiConstants.Views.PlayerDeadScreen;

    public string Cause => Killer is { } killer ? Format("PLAYER_DEAD_BY", $"<sprite name={killer.Key}> {LocalizationService.Localize(killer.Key)}")
        : IsInFog ? LocalizationService.Localize("PLAYER_DEAD_IN_FOG") : "";

    public bool IsInFog => Killer is null && fogAreas.ShouldDamagePlayerHeroAtPosition(heroes.LocationPlayer.Position);

    public string FogAdvice => fogAreas.TryGetAtPosition(heroes.LocationPlayer.Position, out var area) && area.CurrentPrice is { } price
        ? Format("PLAYER_DEAD_FOG_ADVICE", BigString.ToString(price)) : "";

    public WidgetState Lost => lostPanel.State;

    public string Face => skins.Costume ?? "dizzy";

    public bool IsDressed => skins.Costume is not null;

    public bool IsNearHome => locations.Current.IsMain && !IsNearCocoon;

    public bool IsNearCocoon => !string.IsNullOrEmpty(heroes.LocationPlayer.BiomKey);

    public bool HasLost => lost.Count > 0;

    public string Kept { get; }

    public string TimeToRegain { get; private set; } = "";

    public bool CanReturn => rideBack is not null;

    public string WayBack { get; private set; } = "";

    public bool IsByGiant => Killer is { IsGiant: true };

    public string GiantAdvice { get; private set; } = "";

    public bool IsHealthAdvised => IsHealthOffered && Health is { IsForSale: true } && !IsInFog && !IsByGiant;

    public bool HelpsToMove => IsHealthOffered && !IsHealthAdvised && !IsInFog && !IsByGiant;

    public string Advice => Health?.PlayerChange is { } change ? Format("PLAYER_DEAD_ADVICE", GainTexts.Describe(change)) : "";

    public string LaterAdvice => HelpsToMove && Health is { IsOffered: true, PlayerChange: { } change } health
        && health.UpgradePrices.FirstOrDefault() is { Key: { } money, Value: var price } && Amounts.LackingOf(price, currencies.Get(money).Amount) is var lacking && lacking > BigDouble.Zero
        ? string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize("PLAYER_DEAD_HEALTH_LATER"), GainTexts.Describe(change), $"{BigString.ToString(lacking)} <sprite name={money}>") : "";

    public bool IsHealthOffered => tutorials.CurrentTutorialUIStage >= AmplifierWorldState.StageOfUpgrades && properties.Get(GameProperties.Booleans.UpgradesButtonUnlocked) && Health is { IsUnlocked: true };

    UpgradeModel? Health => purchase.Health;

    protected override void InitState()
    {
        rideBack = FindRideBack();
        if (CanReturn) WayBack = LocalizationService.Localize($"LAND_{Lands.At(heroes.LocationPlayer.Position, locations.Current.Key)}");
        if (IsByGiant) GiantAdvice = FindGiantAdvice();
        if (!HasLost) return;
        var hero = heroes.LocationPlayer;
        var seconds = 0.0;
        foreach (var (key, amount) in hero.CurrentCurrencies)
        {
            var currency = currencies.Get(key);
            if (!currency.LoseOnDeath) continue;
            var minutes = Math.Min(prey.MinutesToCatch(key, (amount / hero.GetExtraCurrencyPercent(key)).ToDoubleUnsafe()), amount.ToDoubleUnsafe() / currency.EarnedNow.ToDoubleUnsafe()); // his own pace, unless he has only just become faster
            if (double.IsFinite(minutes)) seconds = Math.Max(seconds, minutes * SecondsPerMinute);
        }

        if (seconds > 0) TimeToRegain = seconds < SecondsPerMinute ? LocalizationService.Localize("PLAYER_DEAD_REGAIN_SOON") : Format("PLAYER_DEAD_REGAIN", StepWording.TimeOf(seconds));
    }

    /// <summary>A king has others of his kind beside him. What he has lost comes back only slowly.</summary>
    string FindGiantAdvice()
    {
        foreach (var entity in world.Filter.With<UnitComponent>().With<GiantMarker>().Without<UnitIsCatchedMarker>().Without<UnitDeadMarker>().Build())
        {
            if (entity.Get<UnitComponent>() is not { model.IsPrize: true } king || Vector3.Distance(king.position, heroes.LocationPlayer.Position) > Sight) continue;
            var left = Math.Max(Math.Round((king.currentHealth / king.model.MaxHealth).ToDoubleUnsafe() * Percent), 1);
            var advice = LocalizationService.Localize("PLAYER_DEAD_BY_KING");
            return left < Percent ? $"{advice} {Format("PLAYER_DEAD_KING_LEFT", left.ToString(CultureInfo.InvariantCulture))}" : advice;
        }

        return LocalizationService.Localize(UiConstants.Messages.GIANT_RULE);
    }

    /// <summary>Also before its door can be used: so a fall doesn't cost the long way.</summary>
    TeleportModel? FindRideBack()
    {
        var land = Lands.At(heroes.LocationPlayer.Position, locations.Current.Key);
        if (!world.Filter.With<ConstructionComponent>().With<RespawnPointMarker>().Build().TryFirst(out var bed) || Lands.At(bed.Get<ConstructionComponent>().position, locations.Current.Key) != Lands.Home || land == Lands.Home) return null;
        foreach (var ride in teleports.Values)
            if (ride.IsOpen && Lands.At(ride.TargetPosition, locations.Current.Key) == land && constructions.TryGet(ride.Construction, out var door) && Lands.Of(door) == Lands.Home) return ride;
        return null;
    }

    UnitModel? Killer => world.System<HeroDamageSystem>().Killer;

    public void Respawn()
    {
        if (IsHealthAdvised) purchase.Advise(Health);
        if (minigames.HasActiveGame) runs.ResetStateCompletely(isDead: true);
        Widget.OnRespawn?.Invoke();
    }

    public void Return() => GoBack().Forget();

    public void BuyHealth()
    {
        var health = Health?.UpgradeDisplayKey;
        GoBack(world => world.OpenUpgrades(health)).Forget();
    }

    async Task GoBack(Action<World>? then = null)
    {
        var (game, ride) = (world, rideBack); // this page closes meanwhile
        Respawn();
        if (ride is not null) await game.InitiateFlowOfTap(new UseTeleportFlow(ride));
        then?.Invoke(game);
    }

    static string Format(string key, string value) => string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize(key), value);
}

public sealed class PlayerDeadScreenView : AutoView<IPlayerDeadScreenState>
{
    public ViewPanel lost = new();

    protected override AutoViewEventBinding[] Events => [this.Event("respawn_clicked", () => State.Respawn()), this.Event("return_clicked", () => State.Return()), this.Event("health_clicked", () => State.BuyHealth())];

    protected override void Render()
    {
        base.Render();
        lost.Render(State.Lost);
    }
}
