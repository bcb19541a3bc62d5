using System.Numerics;

namespace Grellix.Game;

/// <summary>New creatures start in the middle of their place, and must get near enough to the buildings that buy.</summary>
sealed class OpenGroundRule : TablesRule
{
    const float Farthest = 1000;

    protected override void Check(CheckedTables tables)
    {
        foreach (var location in tables.Def.Locations.Items)
        {
            if (!Assets.Has(AssetKind.Scenes, location.locationScene)) continue;
            var scene = Scenes.Add(location.locationScene).Result;
            var buildings = tables.Def.Constructions.Items.FindAll(building => building.location == location.key);
            foreach (var building in buildings) PutUp(building);
            Check(location, buildings, tables);
            Scenes.Leave(scene);
        }
    }

    static void Check(LocationDef location, List<ConstructionDef> buildings, CheckedTables tables)
    {
        var ground = World.Default.Ground;
        if (tables.Def.Heroes.Items.Exists(hero => hero.heroType == HeroType.Player && hero.location == location.key) && !ground.Nearest(default, 0.01f, out _))
            tables.Report(location, "location_scene", $"{location.key}: There is no open ground at (0, 0, 0), where its creature starts");

        foreach (var building in buildings)
        {
            var saleKey = string.IsNullOrEmpty(building.saleConstructionKey) ? building.key : building.saleConstructionKey;
            if (!tables.Def.Currencies.Items.Exists(currency => currency.saleConstruction == saleKey)) continue;
            var place = new Vector3(building.posX, 0, building.posZ);
            if (!ground.Nearest(place, Farthest, out var open) || Vector3.Distance(place, open) >= building.radius * building.visualScale)
                tables.Report(building, "radius", $"{building.key}: Nobody can come near enough to sell here");
        }
    }

    static void PutUp(ConstructionDef building)
    {
        if (!Assets.Has(AssetKind.Templates, building.template)) return;
        var instance = Template.At(building.template).Instantiate(new Vector3(building.posX, 0, building.posZ), Quaternion.Identity);
        instance.Transform.LocalScale *= building.visualScale;
    }
}
