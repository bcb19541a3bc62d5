namespace Grellix.Tests;

/// <summary>Leaves those alone that bite or throw, and gets up if one of them was faster. Rare guests it takes in passing.</summary>
sealed class ChoosesPrey : PlayerHabit
{
    public override bool Avoids(UnitZoneModel zone) =>
        zone.Unit.Def.visibleAttackZone || zone.Unit.Def.lifetime > 0 || zone.Unit.AdBlockBehaviour != UnitAdBlockBehaviour.None;

    public override bool Act() => Player.Tap("Respawn");
}
