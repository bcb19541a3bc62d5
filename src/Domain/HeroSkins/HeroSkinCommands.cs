namespace Grellix.Domain;

/// <summary>Creates the records of new skins. The default ones belong to the player.</summary>
public readonly record struct InitialConfigureHeroSkinsCommand : ICommand;

public sealed class InitialConfigureHeroSkinsCommandHandler(GameData gameData, LookupCollection<HeroSkinDef> defs) : ICommandHandler<InitialConfigureHeroSkinsCommand>
{
    public void Execute(CommandContext context, InitialConfigureHeroSkinsCommand command)
    {
        foreach (var def in defs.Items)
        {
            var skin = gameData.HeroSkinsRepo.AllSkins.GetOrCreate(def.key, out var created);
            if (created) skin.Level.Value = 1;
            if (def.isDefault && !skin.IsUnlocked.Value) skin.IsUnlocked.Value = true;
        }
    }
}

/// <summary>Gives skins that buildings and quests have come to bring since they were built or done.</summary>
public readonly record struct MakeUpForHeroSkinsCommand : ICommand;

public sealed class MakeUpForHeroSkinsCommandHandler(HeroSkinsModel skins, ConstructionsModel constructions, QuestsModel quests) : ICommandHandler<MakeUpForHeroSkinsCommand>
{
    public void Execute(CommandContext context, MakeUpForHeroSkinsCommand command)
    {
        var built = constructions.AllValues.SelectMany(static construction => construction.Def.dropRewards.Take(construction.Lvl));
        var done = quests.AllValues.Where(static quest => quest.IsFinished).SelectMany(static quest => quest.Def.dropRewards);
        foreach (var reward in built.Concat(done).OfType<HeroSkinDropDef>())
            if (skins.Get(reward.heroSkin) is { IsUnlocked: false, IsOnItsWay: false } skin) skin.Data.IsUnlocked.Value = true;
    }
}

/// <summary>Buys a skin. It arrives as a reward.</summary>
public readonly record struct PurchaseHeroSkinCommand(string SkinKey) : ICommand;

public sealed class PurchaseHeroSkinCommandHandler(HeroSkinsModel skins, IAnalytics analytics) : ICommandHandler<PurchaseHeroSkinCommand>
{
    public void Execute(CommandContext context, PurchaseHeroSkinCommand command)
    {
        var skin = skins.Get(command.SkinKey);
        if (skin.UnlockConditionType != SkinUnlockConditionType.CanBePurchased || skin.IsOnItsWay)
        {
            Log.Error($"{skin.Key} can't be purchased");
            return;
        }

        context.Execute(new SpendCurrenciesCommand(skin.Price, skin.Key, "PurchaseSkin", skin.Key));
        context.Execute(new QueueDropCommand(Drop.Int("hero_skin", skin.Key, 1), DropSourceType.InGame, DropSources.Purchase, skin.Key, false, ScreenType.General));
        analytics.Send(new AnalyticsUntypedEvent("PurchaseHeroSkin", new AnalyticsArgCollection().Add("skin", skin.Key)));
    }
}

/// <summary>Buys a skin in the wardrobe: there it doesn't arrive as a reward, but is put on at once.</summary>
/// <param name="SkinKey">The skin.</param>
/// <param name="HeroGuid">Who puts it on. Nobody, if he wears something better.</param>
public readonly record struct BuyAndWearHeroSkinCommand(string SkinKey, string? HeroGuid) : ICommand;

public sealed class BuyAndWearHeroSkinCommandHandler(UdDropRepo drops) : ICommandHandler<BuyAndWearHeroSkinCommand>
{
    public void Execute(CommandContext context, BuyAndWearHeroSkinCommand command)
    {
        context.Execute(new PurchaseHeroSkinCommand(command.SkinKey));
        if (drops.Dict.FirstOrDefault(queued => queued.Drop.ItemTypeIs("hero_skin") && queued.Drop.ItemKey == command.SkinKey) is not { } bought) return; // it was refused
        context.Execute(new OpenDropCommand(bought.Guid));
        if (command.HeroGuid is { } hero) context.Execute(new HeroSkinActivationCommand(command.SkinKey, hero));
    }
}

/// <summary>A skin now belongs to the player.</summary>
/// <param name="SkinKey">The skin.</param>
/// <param name="HeroGuid">Who puts it on, if it is one that is put on at once.</param>
public readonly record struct HeroSkinUnlockCommand(string SkinKey, string HeroGuid) : ICommand;

/// <summary>The creature changes its looks before the player's eyes.</summary>
public readonly record struct SkinChangeEvent;

/// <summary>A skin was won: shows where the player can change it.</summary>
public readonly record struct FocusOnSkinConstructionFlow : IFlow;

public sealed class HeroSkinUnlockCommandHandler(HeroSkinsModel skins, HeroesModel heroes, World world) : ICommandHandler<HeroSkinUnlockCommand>
{
    public void Execute(CommandContext context, HeroSkinUnlockCommand command)
    {
        if (!skins.TryGet(command.SkinKey, out var skin)) return;
        if (skin.IsUnlocked)
        {
            Log.Error($"{skin.Key} already unlocked");
            return;
        }

        skin.Data.IsUnlocked.Value = true;
        if (!skin.Def.activateOnGet || (skin.Price.Count == 0 && HasChosen(skin.Type, command.HeroGuid))) return;

        context.Execute(new HeroSkinActivationCommand(skin.Key, command.HeroGuid));
        if (command.HeroGuid != CoreConstants.Heroes.PLAYER_GUID) return;
        context.PublishEvent(new SkinChangeEvent());
        world.InitiateFlow(new FocusOnSkinConstructionFlow(), checkSingle: false).Forget();
    }

    /// <summary>A present doesn't replace what the player has put on himself.</summary>
    bool HasChosen(HeroSkinType type, string heroGuid) =>
        type.IsBody() && heroes.TryGetByGuid(heroGuid, out var hero) && hero.Data.ActiveBodySkin.Value is { Length: > 0 } worn && worn != skins.FindDefaultSkin(type);
}

/// <summary>A hero puts on a skin.</summary>
public readonly record struct HeroSkinActivationCommand(string SkinKey, string HeroGuid) : ICommand;

public sealed class HeroSkinActivationCommandHandler(HeroesModel heroes, LookupCollection<HeroSkinDef> skins) : ICommandHandler<HeroSkinActivationCommand>
{
    public void Execute(CommandContext context, HeroSkinActivationCommand command)
    {
        if (!heroes.TryGetByGuid(command.HeroGuid, out var hero) || !skins.TryGet(command.SkinKey, out var skin)) return;
        if (skin.type.IsTrail()) hero.Data.ActiveTrailSkin.Value = command.SkinKey;
        else if (skin.type.IsBody()) (hero.Data.ActiveBodySkin.Value, hero.Data.BroughtSkin.Value) = (command.SkinKey, "");
        else Log.Error($"Unexpected skin type {skin.type}");
        context.RequestUserDataSave();
    }
}

/// <summary>Whoever travels in a costume still wears it when he arrives, unless he has chosen another for that place. His trail follows him everywhere.</summary>
public readonly record struct BringHeroSkinCommand(string FromHeroGuid, string ToHeroGuid) : ICommand;

public sealed class BringHeroSkinCommandHandler(HeroesModel heroes, HeroSkinsModel skins) : ICommandHandler<BringHeroSkinCommand>
{
    public void Execute(CommandContext context, BringHeroSkinCommand command)
    {
        if (!heroes.TryGetByGuid(command.FromHeroGuid, out var from) || !heroes.TryGetByGuid(command.ToHeroGuid, out var to)) return;
        if (from.ActiveTrailSkin is { Length: > 0 } trail && to.Def.BodySkinType == HeroSkinType.PlayerBody) to.Data.ActiveTrailSkin.Value = trail;
        if (!skins.TryGet(from.ActiveBodySkin, out var costume) || costume is not { Type: HeroSkinType.PlayerBody, Def.isDefault: false, IsUnlocked: true } || to.Def.BodySkinType != costume.Type) return;
        if (to.ActiveBodySkin != (to.Data.BroughtSkin.Value ?? skins.DefaultPlayerBodySkinKey)) return;
        (to.Data.ActiveBodySkin.Value, to.Data.BroughtSkin.Value) = (costume.Key, costume.Key);
    }
}

/// <summary>A hero puts on the default skin.</summary>
public readonly record struct HeroSkinResetCommand(string HeroGuid, HeroSkinType SkinType) : ICommand;

public sealed class HeroSkinResetCommandHandler(HeroSkinsModel skins) : ICommandHandler<HeroSkinResetCommand>
{
    public void Execute(CommandContext context, HeroSkinResetCommand command) =>
        context.Execute(new HeroSkinActivationCommand(skins.FindDefaultSkin(command.SkinType), command.HeroGuid));
}
