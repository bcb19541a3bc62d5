/*
 * Crafts artefacts from a plan's materials, settles which one is worn, and prepares the saved
 * records. A craft checks the materials, the price and the possible modifiers before it spends
 * anything, then writes a new record that isn't equipped yet. The select command later equips one
 * record and marks the others deleted, which ends the choice. Of the two initial commands, one
 * leaves the plan records to a shared base handler, and the other strips modifier keys that have
 * no definition.
 */
namespace Grellix.Domain;

/// <summary>Melts what was put into the plan and makes a new artefact of it. Which one is left to chance. It waits for the player's choice.</summary>
public readonly record struct CreateArtefactCommand(string PlanKey, string ArtefactKey) : ICommand;

/// <summary>Puts an artefact on and throws all others away.</summary>
public readonly record struct SelectArtefactCommand(string ArtefactGuid) : ICommand;

/// <summary>An artefact has been chosen.</summary>
public readonly record struct ArtefactSelectedEvent;

/// <summary>Creates the saved plans.</summary>
public readonly record struct InitialConfigureArtefactPlansCommand : ICommand;

/// <summary>Takes modifiers that no longer exist off the saved artefacts.</summary>
public readonly record struct InitialConfigureArtefactsCommand : ICommand;

public sealed class CreateArtefactCommandHandler(
    LookupCollection<ArtefactDef> defs, LookupCollection<ModifierDef> modifierDefs, ArtefactPlansModel plans, ArtefactsModel artefacts, CurrenciesModel currencies,
    GameData gameData, ITimeService time) : ICommandHandler<CreateArtefactCommand>
{
    public void Execute(CommandContext context, CreateArtefactCommand command)
    {
        if (!plans.TryGet(command.PlanKey, out var plan)) return;
        if (!plan.IsEnoughMaterials)
        {
            Log.Error("Not enough materials");
            return;
        }

        var def = defs.Get(command.ArtefactKey);
        // Materials and the artefact's own cost are merged here, so a currency that serves as both
        // is checked against the sum and not twice by itself.
        var price = plan.PriceOf(def);
        if (!currencies.CanPayOrLog(price)) return;

        // Read before the amounts are set to zero below, because the total power is computed from
        // them. The new record has to keep the power that was paid for.
        var power = plan.TotalPower;
        var rarity = RandomUtils.GetRandomElementWithIntervals(def.rarities, static entry => entry.weight).rarity;
        // Drawn before the payment, so that a craft for which no modifier qualifies ends with
        // nothing spent.
        var modifiers = Draw(plan.ModifiersCount, power, rarity);
        if (modifiers.Count == 0)
        {
            Log.Error($"No modifier is possible for a {rarity} artefact of power {power}");
            return;
        }

        // ToList copies keys and amounts now. Left as a lazy query, it would run after the loop
        // below has emptied the materials and find none included.
        var spent = plan.Materials.Where(static material => material.IsIncluded).Select(static material => (material.Key, material.Amount)).ToList();
        context.Execute(new SpendCurrenciesCommand(price));
        foreach (var material in plan.Materials)
            if (material.IsIncluded)
                material.Amount = BigDouble.Zero;

        // The generated guid keeps the keys of one plan apart; the plan key and its running count
        // stand in front of it.
        var artefact = gameData.Artefacts.Lookup.GetOrCreate($"{plan.Key}_{plan.Data.CreatedCount.Value}_{Guid.NewGuid()}", out _);
        artefact.ArtefactKey.Value = def.key;
        artefact.Rarity.Value = (int)rarity;
        artefact.ForgePower.Value = power;
        // Turns a percentage into a factor: 25 becomes 0.25. ArtefactModel hands it as "k" to the
        // formulas of the modifiers after the first.
        artefact.AdditionalModifierMultiplier.Value = plan.AdditionalModifierPercent / 100;
        foreach (var key in modifiers) artefact.Modifiers.Add(key);
        plan.Data.CreatedCount.Value++;
        plan.Data.LastUseTime.Value = time.Now;

        // The share applies to the melted materials alone. What the artefact itself cost isn't in
        // the spent list and doesn't come back.
        var share = def.isPremium ? plan.PremiumResourcesReturn : plan.ResourcesReturn;
        if (share > BigDouble.Zero)
        {
            var back = Drop.LootBox("lootbox", DropSources.KettleReturn, [.. spent.Select(material => Drop.BigDouble("currency", material.Key, BigDouble.Round(material.Amount * share)))]);
            context.Execute(new QueueDropCommand(back, DropSourceType.InGame, DropSources.KettleReturn, def.key, false, ScreenType.General));
        }

        context.RequestUserDataSave();
    }

    /// <summary>The worn artefact's main modifier isn't drawn again, and none comes twice. There may be fewer than are asked for.</summary>
    List<string> Draw(int count, BigDouble power, ArtefactRarity rarity)
    {
        // Null while nothing is worn. No modifier key equals that, so none is left out then.
        var worn = artefacts.CurrentArtefact?.ArtefactNameKey;
        var candidates = modifierDefs.Items.FindAll(modifier => modifier.CanBeDrawn(power, rarity) && modifier.key != worn);
        var drawn = new List<string>();
        // Each pick leaves the candidates, which rules out repeats and ends the loop when they run
        // out. Asked for two with one candidate, it returns one.
        while (drawn.Count < count && candidates.Count > 0)
        {
            var modifier = RandomUtils.GetRandomElementWithIntervals(candidates, static candidate => candidate.weight);
            candidates.Remove(modifier);
            drawn.Add(modifier.key);
        }

        return drawn;
    }
}

public sealed class SelectArtefactCommandHandler(ArtefactsModel artefacts) : ICommandHandler<SelectArtefactCommand>
{
    public void Execute(CommandContext context, SelectArtefactCommand command)
    {
        // An unknown guid or a deleted artefact changes nothing, so a choice that was thrown away
        // can't be put on again.
        if (!artefacts.TryGetByGuid(command.ArtefactGuid, out var chosen) || chosen.IsDeleted) return;
        chosen.Data.IsEquipped.Value = true;
        foreach (var artefact in artefacts.Values)
        {
            if (artefact == chosen || artefact.IsDeleted) continue;
            artefact.Data.IsEquipped.Value = false;
            artefact.Data.IsDeleted.Value = true;
        }

        // Published after the loop, so that whoever handles it finds the chosen artefact worn and
        // the others gone.
        context.PublishEvent(new ArtefactSelectedEvent());
        context.RequestUserDataSave();
    }
}

/// <summary>
/// Has no steps of its own: the base class gets the plan definitions and the saved plan table to
/// work on.
/// </summary>
public sealed class InitialConfigureArtefactForgesCommandHandler(LookupCollection<ArtefactPlanDef> defs, GameData gameData)
    : CreateRecordsHandler<InitialConfigureArtefactPlansCommand, ArtefactPlanDef, ArtefactPlanData>(defs, gameData.ArtefactPlans);

public sealed class InitialConfigureArtefactsCommandHandler(LookupCollection<ModifierDef> modifiers, GameData gameData) : ICommandHandler<InitialConfigureArtefactsCommand>
{
    public void Execute(CommandContext context, InitialConfigureArtefactsCommand command)
    {
        foreach (var artefact in gameData.Artefacts.Lookup)
        {
            // The missing keys are gathered in a list of their own first, so the removal below
            // doesn't alter the list that is being walked.
            var gone = artefact.Modifiers.AsList().FindAll(key => !modifiers.TryGet(key, out _));
            if (gone.Count == 0) continue;
            foreach (var key in gone) artefact.Modifiers.Remove(key);
            Log.Error($"{string.Join(',', gone)} - modifiers not found!");
        }
    }
}
