/*
 * Goes through the player heroes of the configuration and sees that each one whose location exists
 * has a guid, a saved hero and skins that can be found. Configure settles the guid first, because
 * the saved hero is looked up by it, then replaces a hero whose definition is gone, and finally
 * mends skins and cargo. It works on new and existing saves alike.
 */
namespace Grellix.Domain;

/// <summary>Gives each location its creature, and takes from the saved ones what the configuration no longer has.</summary>
public readonly record struct CreateInitialPlayerHeroCommand : ICommand;

public sealed class CreateInitialPlayerHeroCommandHandler(
    GameData gameData, LookupCollection<HeroDef> defs, LocationsModel locations, HeroSkinsModel skins, CurrenciesModel currencies)
    : ICommandHandler<CreateInitialPlayerHeroCommand>
{
    public void Execute(CommandContext context, CreateInitialPlayerHeroCommand command)
    {
        foreach (var def in defs.Items)
        {
            if (def.heroType != HeroType.Player) continue;
            if (locations.TryGet(def.location, out var location)) Configure(def, location);
            else Log.Error($"No player hero in location {def.location}");
        }
    }

    void Configure(HeroDef def, LocationModel location)
    {
        // A saved guid wins. Otherwise the main location gets the plain PLAYER_GUID, and others
        // append their key to stay distinct.
        var guid = location.PlayerGuid ?? (location.IsMain ? CoreConstants.Heroes.PLAYER_GUID : CoreConstants.Heroes.PLAYER_GUID + location.Key);
        if (location.PlayerGuid is null) location.Data.PlayerGuid.Value = guid;

        var heroes = gameData.Heroes.HeroByGuid;
        // Once the old hero is removed, GetOrCreate below makes a new one, which gets its starting
        // values.
        if (heroes.TryGetValue(guid, out var old) && !defs.TryGet(old.HeroKey.Value, out _))
        {
            Log.Error($"Hero '{old.HeroKey.Value}' not found, a new '{def.key}' takes its place");
            heroes.Remove(guid);
        }

        var hero = heroes.GetOrCreate(guid, out var created);
        if (created)
        {
            hero.HeroKey.Value = def.key;
            hero.Health.Value = def.baseHealth;
            hero.HasWinterResist.Value = false;
        }

        // The minigame hero is given its fixed body on each run, while others keep the saved one
        // if it still exists.
        var body = def.key == CoreConstants.Heroes.MINIGAME_HERO ? CoreConstants.Heroes.MINIGAME_BODY : hero.ActiveBodySkin.Value;
        hero.ActiveBodySkin.Value = skins.ReplaceMissing(body, def.BodySkinType);
        // An empty trail is left alone, since ReplaceMissing would unlock the default one and put
        // it on.
        if (!string.IsNullOrEmpty(hero.ActiveTrailSkin.Value))
            hero.ActiveTrailSkin.Value = skins.ReplaceMissing(hero.ActiveTrailSkin.Value, HeroSkinType.PlayerTrail);

        foreach (var currency in hero.Currencies.Keys.Where(key => !currencies.TryGet(key, out _)).ToList())
        {
            Log.Error($"Currency '{currency}' not found, '{guid}' no longer carries it");
            hero.Currencies.Remove(currency);
        }
    }
}
