/*
 * Runs the steps around a hero's skins as flows: opening the wardrobe, opening the page of one
 * skin, showing a new costume on the creature, and taking off skins that are no longer available.
 * The two menu runners await a navigator route and let other flows interrupt them meanwhile. None
 * of the runners changes a skin directly: the wardrobe runner compares what is worn before and
 * after, and the availability runner issues a reset command for each slot that needs it.
 */
namespace Grellix.Game;

/// <summary>Opens the wardrobe. Who comes out in other clothes is seen to change.</summary>
public readonly record struct OpenSkinsMenuFlow : IFlow;

public sealed class OpenSkinsMenuFlowRunner(HeroesModel heroes, World world) : IFlowRunner<OpenSkinsMenuFlow>
{
    public async Task Execute(FlowContext context, OpenSkinsMenuFlow flow)
    {
        // Must be read before the menu is pushed, as the skin can change while the route is
        // awaited. Only the end result counts: going from A to B and back to A publishes nothing,
        // and neither does a change of trail alone.
        var before = heroes.LocationPlayer.ActiveBodySkin;
        using (context.AllowFlowInterruption(this)) await NavigatorRoutes.PushHeroSkinsMenu(context.RootNavigator);
        if (heroes.LocationPlayer.ActiveBodySkin != before) world.PublishNextFrame(new SkinChangeEvent());
    }
}

/// <summary>Shows one skin, and sells it.</summary>
public readonly record struct OpenHeroSkinItemMenuFlow(string SkinKey) : IFlow;

public sealed class OpenHeroSkinItemMenuFlowRunner : IFlowRunner<OpenHeroSkinItemMenuFlow>
{
    public async Task Execute(FlowContext context, OpenHeroSkinItemMenuFlow flow)
    {
        using (context.AllowFlowInterruption(this)) await NavigatorRoutes.PushHeroSkinItemMenu(context.RootNavigator, flow.SkinKey);
    }
}

/// <summary>The creature shows itself in what was bought for it.</summary>
public readonly record struct ShowCostumeFlow(string SkinKey) : IFlow;

public sealed class ShowCostumeFlowRunner(HeroFocusSystem creatures, HeroesModel heroes, StepAsideSystem aside, TemplateCache templates) : IFlowRunner<ShowCostumeFlow>
{
    const float SecondsToSee = 2.6f, HeightOfConfetti = 16;

    public async Task Execute(FlowContext context, ShowCostumeFlow flow)
    {
        // Disposal runs on each way out, so the early returns below need no clean-up of their own.
        await using var view = new Showing(context);
        await view.CloseMenus(); // with the wardrobe it changes
        var creature = creatures.GetFocusHero(heroes.LocationPlayer.Guid);
        if (!creature.IsAlive) return;
        await view.FlyTo(creature, pose: aside.FindStage(creature.Get<PositionComponent>().position)); // it comes out from behind the wardrobe
        // The creature may die or the showing be cut short during this wait, which is why both are
        // checked again before the confetti.
        await Wait.Until(() => !aside.IsGoing);
        aside.Stay();
        if (!creature.IsAlive || view.IsCutShort) return;
        templates.ThrowConfetti(creature.Get<PositionComponent>().position, HeightOfConfetti);
        // Not awaited, so the message runs alongside the rest below. That rest keeps the view from
        // being disposed for another 2.6 seconds.
        view.SayMeanwhile(UiConstants.FocusMessages.Costume, LocalizationService.Localize($"HERO_SKIN_{flow.SkinKey}")).Forget();
        await Showing.Rest(SecondsToSee);
    }
}

/// <summary>Takes off what is out of season.</summary>
public readonly record struct HeroSkinAvailabilityFlow : IFlow;

public sealed class HeroSkinAvailabilityFlowRunner(HeroesModel heroes, HeroSkinsModel skins) : IFlowRunner<HeroSkinAvailabilityFlow>
{
    public Task Execute(FlowContext context, HeroSkinAvailabilityFlow flow)
    {
        if (heroes.LocationPlayerOrNone is not { } hero) return Task.CompletedTask;
        Check(context, hero, hero.ActiveBodySkin, HeroSkinType.PlayerBody);
        Check(context, hero, hero.ActiveTrailSkin, HeroSkinType.PlayerTrail);
        return Task.CompletedTask;
    }

    /// <summary>
    /// Nothing happens for a key that the model doesn't find. The default skin of the slot stays on
    /// even when it is unavailable, since a reset has nothing better to offer.
    /// </summary>
    void Check(FlowContext context, HeroModel hero, string? worn, HeroSkinType type)
    {
        if (skins.TryGet(worn, out var skin) && !skin.IsAvailable && worn != skins.FindDefaultSkin(type)) context.Execute(new HeroSkinResetCommand(hero.Guid, type));
    }
}
