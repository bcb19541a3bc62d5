using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>Shows a construction of this place, as where a quest goes on. Arrows lead there.</summary>
/// <param name="ConstructionKey">The construction.</param>
/// <param name="Message">What is said. None: that it goes on here.</param>
/// <param name="WaitingKey">Another one that can't be built before. Then that is said.</param>
public readonly record struct FocusConstructionFlow(string ConstructionKey, string? Message = null, string? WaitingKey = null) : IFlow;

/// <summary>Shows what the new level of a construction brings: each decoration.</summary>
/// <param name="OnlyFeasts">A film has just shown the level itself, so what it brings comes with a line of news. Only guests who dance are worth another one.</param>
public readonly record struct UpgradeConstructionFocusFlow(string ConstructionKey, bool OnlyFeasts = false) : IFlow;

/// <summary>Shows each timed build that is finished, once.</summary>
public readonly record struct ConstructionProgressFocusFlow : IFlow;

public sealed class FocusConstructionFlowRunner(ConstructionFocusSystem constructions, PlayerNavAidSystem arrows) : IFlowRunner<FocusConstructionFlow>
{
    public async Task Execute(FlowContext context, FocusConstructionFlow flow)
    {
        var target = constructions.GetFocusConstruction(new FocusConstruction(flow.ConstructionKey, ConstructionFocusType.Construction, InLocation: true));
        if (!target.IsAlive) return;
        arrows.LeadTo(target.Get<ConstructionComponent>().position, flow.ConstructionKey);
        await using var view = new Showing(context);
        if (!await view.FlyTo(target)) return;
        await (flow.WaitingKey is { } waiting ? view.SayNeeded(waiting) : view.Say(flow.Message ?? UiConstants.FocusMessages.QuestTarget));
    }
}

public sealed class UpgradeConstructionFocusFlowRunner(VisualUpgradeConstructionSystem decorations, GateTimersModel gates, RightMomentSystem moment) : IFlowRunner<UpgradeConstructionFocusFlow>
{
    const float RevealSeconds = 0.2f;

    /// <summary>Whoever has bought it at the building's sign first sees how that has changed.</summary>
    const float SecondsAtBuilding = 1.5f;

    /// <summary>A feast that lasts so long takes its words along.</summary>
    const float SecondsToRead = 10;

    public async Task Execute(FlowContext context, UpgradeConstructionFocusFlow flow)
    {
        var added = new List<Entity>();
        foreach (var entity in decorations.GetEntitiesByKey(flow.ConstructionKey))
        {
            var decoration = entity.Get<VisualUpgradeConstructionComponent>();
            var isDue = decorations.IsDue(decoration);
            if (isDue && !decoration.sceneObjectRoot.Active && decoration.key is { Length: > 0 } && !(decoration.gate is { Length: > 0 } gate && !gates.Get(gate).IsUnlocked))
            {
                if (!flow.OnlyFeasts || IsFeast(decoration)) added.Add(entity);
                else ShowInPassing(context, decoration);
            }
            else decoration.sceneObjectRoot.Active = isDue;
        }

        if (added.Exists(Awakens))
            foreach (var entity in added.FindAll(static one => !Awakens(one))) // one film is enough, and that is the greater news
            {
                Reveal(entity.Get<VisualUpgradeConstructionComponent>()).Forget();
                added.Remove(entity);
            }

        if (added.Count == 0) return;
        if (context.RootNavigator.Count == 1)
        {
            await Wait.Seconds(SecondsAtBuilding);
            await Wait.Until(() => !moment.HasJustTapped || App.Current.IsTapWaiting); // he may buy the next level, too
            if (!flow.OnlyFeasts && !moment.MayShowBought)
            {
                foreach (var entity in added) ShowInPassing(context, entity.Get<VisualUpgradeConstructionComponent>());
                return;
            }
        }

        await using var view = new Showing(context);
        if (view.IsSeen) await view.CloseMenus();
        foreach (var entity in added)
        {
            view.BlockInput();
            var decoration = entity.Get<VisualUpgradeConstructionComponent>();
            await view.FlyTo(entity, pose: decoration.pose == default ? null : decoration.sceneObjectRoot.Transform.Position + decoration.pose);
            Reveal(decoration).Forget();
            if (view.IsCutShort) Tell(context, decoration); // a tap for something else shall not cost him the news
            var said = view.Say(decoration.key);
            if (IsFeast(decoration) && decoration.particleSystem?.Get<SequencePlayer>() is { } feast)
            {
                await Wait.Until(() => said.IsCompleted || !feast.IsAlive || feast is { IsPlaying: false, Time: > 0 });
                view.BeSilent(); // or it speaks of guests who have left
            }

            await said;
            view.UnblockInput(); // the creature runs while the view comes back to it
            await view.FlyBack();
        }
    }

    static bool Awakens(Entity entity) => entity.Get<VisualUpgradeConstructionComponent>().reactor is { Length: > 0 };

    static bool IsFeast(in VisualUpgradeConstructionComponent decoration) => decoration.particleSystem?.Get<SequencePlayer>() is { Length: >= SecondsToRead };

    static void Tell(FlowContext context, in VisualUpgradeConstructionComponent decoration) => context.PublishEvent(new UINotificationMessageEventData($"FOCUS_{decoration.key}"));

    static void ShowInPassing(FlowContext context, in VisualUpgradeConstructionComponent decoration)
    {
        Reveal(decoration).Forget();
        Tell(context, decoration);
    }

    static async Task Reveal(VisualUpgradeConstructionComponent decoration)
    {
        await Wait.UnscaledSeconds(RevealSeconds);
        if (!decoration.sceneObjectRoot.IsAlive) return;
        decoration.sceneObjectRoot.Active = true;
        decoration.particleSystem?.Active = true;
        decoration.particleSystem?.Get<Particles>()?.Play();
    }
}

public sealed class ConstructionProgressFocusFlowRunner(ConstructionsProgressModel builds, ConstructionFocusSystem constructions, HeroesModel heroes, TemplateCache templates, ISoundEffectService sounds)
    : IFlowRunner<ConstructionProgressFocusFlow>
{
    public Task Execute(FlowContext context, ConstructionProgressFocusFlow flow)
    {
        if (context.RootNavigator.Count > 1) return Task.CompletedTask; // it would fly behind the page
        foreach (var build in builds.Values)
            if (IsDue(build)) return ShowAll(context);
        return Task.CompletedTask;
    }

    /// <summary>Who has completed it already knows.</summary>
    static bool IsDue(ConstructionProgressModel build) => build is { IsFocused: false, IsReady: true };

    /// <summary>He has waited for hours, so it is celebrated: where it stands, or where he is if he has no time to look.</summary>
    async Task ShowAll(FlowContext context)
    {
        foreach (var build in builds.Values.Where(IsDue).ToList())
        {
            var target = constructions.GetFocusConstruction(new FocusConstruction(build.Key, ConstructionFocusType.ProgressConstruction, InLocation: true));
            if (!target.IsAlive) continue;
            var (any, own) = (UiConstants.FocusMessages.Finished, $"{UiConstants.FocusMessages.Finished}_{build.Key}");
            var message = LocalizationService.HasKey($"FOCUS_{own}", LocalizationService.LANG_EN) ? own : any;
            await using (var view = new Showing(context))
            {
                await view.FlyTo(target);
                templates.Celebrate(view.IsCutShort && heroes.LocationPlayerOrNone is { } player ? player.Position : target.Get<PositionComponent>().position, sounds);
                if (view.IsCutShort) context.PublishEvent(new UINotificationMessageEventData($"FOCUS_{message}"));
                await view.Say(message);
            }

            context.Execute(new FinishConstructionProgressFocusCommand(build.Key));
        }
    }
}
