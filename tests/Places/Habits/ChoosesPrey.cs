namespace Grellix.Tests;

/// <summary>
/// Leaves shells alone until there is a horn that cracks them. Those that bite or throw he hunts only in a late stretch: one has to keep
/// moving there, and he stands. Goes home before they have hurt too much, and gets up if one of them was faster. Rare guests it takes in passing.
/// </summary>
sealed class ChoosesPrey : PlayerHabit
{
    HeroesModel heroes = null!;
    UpgradesModel upgrades = null!;

    public override bool WantsHome => heroes.LocationPlayer.CurrentHealth * 2 < heroes.LocationPlayer.Health;

    public override bool Avoids(UnitZoneModel zone) => zone.Unit is { HasLifetime: true } or { AdBlockBehaviour: not UnitAdBlockBehaviour.None }
        || zone.Unit.Health / heroes.LocationPlayer.CatchingSpeed > 0.8f * (zone.Unit.Def.maxCatchTimeSeconds ?? float.MaxValue)
        || (zone.Unit.MaxArmor > 0 && upgrades.Get("Horn").Lvl + upgrades.Get("First_Horn").Lvl == 0)
        || (zone.Unit.Def.visibleAttackZone && (Player.Rows.Count == 0 || WantsHome));

    public override bool Act() => Player.Tap("Respawn");

    protected override void Begin()
    {
        heroes = Game.Get<HeroesModel>();
        upgrades = Game.Get<UpgradesModel>();
    }
}
