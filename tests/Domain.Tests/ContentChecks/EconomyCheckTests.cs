/*
 * Runs the content check over two small economies kept as test content: one that breaks the rules
 * on purpose, and one that keeps them. Assets.Open chooses the folder, and ContentCheck.Run, which
 * takes no argument, then returns its findings as lines of text. The first test compares these
 * lines word for word, the second expects none. Together they show that a rule speaks up when it
 * is broken and keeps quiet otherwise.
 */
namespace Grellix.Domain.Tests;

public sealed class EconomyCheckTests
{
    /// <summary>
    /// The whole list is compared at once, so a missing, additional or reworded finding fails the
    /// test. The files under economyfaults depend on each other: a changed price or income in one
    /// can move the minutes reported for another. Some cases lie close to their limit, such as 3.1
    /// minutes against 3, 12.5 against 12 and 44.5 against 44, so even a small change of income may
    /// make a finding vanish.
    /// </summary>
    [Fact]
    public void Each_broken_rule_is_found()
    {
        using var log = new LogCapture();
        // Has to come before the check runs, as the folder is not passed to it.
        Assets.Open(Path.Combine(SourceFolder.Root, "tests", "content", "economyfaults"));

        // Findings are ordered by file, then by line as a number, so quests.yaml:6 stands before
        // quests.yaml:12. File names compare by character code: upgrades$tent.yaml precedes
        // upgrades.yaml because $ sorts before the point. Findings on the same line aren't sorted
        // by their text, as the three at perks.yaml:1 show. A line added to a YAML file shifts the
        // numbers of all findings below it. One mistake may be told more than once: 'ghost' is
        // missing in UnitZones and in Units, which makes two lines. The text takes its line breaks
        // from this source file, so it must be saved with \n to match the join.
        Assert.Equal(
            """
            artefact_forges.yaml:5: ArtefactForge.material: No farm has 'Money' as target_currency_key, so it stays locked
            artefacts.yaml:4: Default.rarities: Its weights are shown as percent, so they add up to 100
            artefacts.yaml:4: Default.rarities: For each at least 3 modifiers must be possible at the lowest power
            artefacts.yaml:7: Golden.rarity_mult: A formula can't read 'n' here
            constructions.yaml:19: Merry_go_round.upgrade_cost: Nobody feels its first level: it makes nothing 7 % better that he has by then
            constructions.yaml:29: Cold_fire.upgrade_cost: Nobody feels its first level: it makes nothing 7 % better that he has by then
            constructions.yaml:49: Late_house.upgrade_cost: Nobody feels its first level: it makes nothing 7 % better that he has by then
            constructions.yaml:60: Kennel.upgrade_cost: Nobody feels its first level: it makes nothing 7 % better that he has by then
            contextual_offers.yaml:4: Rain: In that time nobody gets as much pocket money as 'umbrella' costs
            exchangers.yaml:6: upgrades: Who swaps Money round gets more than there was
            exchangers.yaml:8: Nowhere: There is no building of this key
            investigations.yaml:3: Idle.upgrade_keys: The price of 'Free' must name the currency to consume
            investigations.yaml:4: Idle.cost: Each level must cost more in all than the one before
            leaderboard_positions.yaml:7: Ball_all.reward_drops: One tap pays 3.1 minutes' income instead of 3 at most
            medal_upgrades.yaml:1: medals: A medal shop, its sub-category and the one currency that it takes have the same key
            mines.yaml:1: Slow.rate_type: A mine with a time or an investment counts in 'Seconds'
            mines.yaml:10: Second.auto_collect: 'Money' has an automatic mine already, Slow
            multiprogress_event_progress.yaml:5: Given.progress: One has to gather something for it, so it is above 0
            multiprogress_event_progress.yaml:6: Given.free_drops: A stage pays only currencies and single levels of upgrades, and this would be claimed as nothing
            multiprogress_event_spawns.yaml:7: Uneven.spawn_points: There are 2 rings, so each list beside them has 2 entries, too
            perk_rarity_weights.yaml:1: default: There is no perk of the rarity Epic
            perk_slots.yaml:1: Dear: Who can't pay could never choose; one slot must be free
            perk_slots.yaml:1: Dear: 'coins' is no way to pay; there are free, rv, crystal
            perks.yaml:1: Perks can't be drawn: there are no weights 'reshuffle' for the first level
            perks.yaml:1: Perks have no prices: there are no settings 'default'
            perks.yaml:1: No table says how the perks of the first level are paid
            perks.yaml:3: Odd.rarity: It is one of Common, Rare, Epic, Legendary
            perks.yaml:5: Odd.drops: The card would promise another amount of a range than the player gets
            quests.yaml:6: Refund: It costs 2 Money, so it gives back a third of that at most, and no more to who earns more
            quests.yaml:12: Refund_by_income: It costs 2 Money, so it gives back a third of that at most, and no more to who earns more
            reactors.yaml:6: Reactor.spawn_unit_on_fail: There is no 'ghost' in UnitZones
            reactors.yaml:6: Reactor.spawn_unit_on_fail: There is no 'ghost' in Units
            reactors.yaml:7: Reactor.spawn_unit_on_success: There is no 'hopper' in UnitZones
            store_items.yaml:1: umbrella: One tap pays 12.5 minutes' income instead of 12 at most
            timed_chests.yaml:5: tent_chest.max_stack: All that waits is taken with one tap, and pays no more than 3 minutes' income
            timed_event_leaderboards.yaml:6: Ball.position_update_rate: The rivals grow every so many minutes, so it is above 0
            timed_event_progressions.yaml:8: Ball.target_currency: Fair counts 'Money' already, and each event empties it when it begins
            timed_event_rewards.yaml:5: Ball_1.upgrade_key: Tented has a price, so the player would pay for his reward
            timed_event_rewards.yaml:6: Ball_1.drops: One tap pays 3.1 minutes' income instead of 3 at most
            timed_event_rewards.yaml:11: Ball_2.drops: One tap pays 4 minutes' income instead of 3 at most
            timed_event_rewards.yaml:16: Ball_3.drops: The last prize of a row is worth most
            timed_event_rewards.yaml:16: Ball_3.drops: Who has come farther gets no fewer Gems than before
            timed_events.yaml:10: Ball: Its Gems are worth 44.5 minutes' income instead of 44 at most
            upgrades$tent.yaml:5: Tented.price: The event of fair_tent would empty the purse of 'Money'
            upgrades.yaml:3: Capacity.price: Nobody feels its first level: it makes nothing 7 % better that he has by then
            upgrades.yaml:3: Capacity.price: Formulas read what it costs in 'Money'
            upgrades.yaml:8: HP.price: Nobody feels its first level: it makes nothing 7 % better that he has by then
            upgrades.yaml:10: HP.rv_cap: One number holds for all basic upgrades, and Capacity has 1
            upgrades.yaml:14: Shells.price: Nobody feels its first level: it makes nothing 7 % better that he has by then
            upgrades.yaml:14: Shells.price: A formula can't read 'upgrade_cost_Shells' here
            upgrades.yaml:15: Shells.max_level: upgrades needs 4 caps, or it could never be levelled up again
            upgrades.yaml:18: Carded.price: A formula can't read 'n_tier' here: the upgrade has a card
            upgrades.yaml:19: Carded.hero.health.add: A formula can't read 'hero_speed' here: the upgrade has a card
            upgrades.yaml:31: Boastful.has_percent_output: Its value counts in percent already, so a hundred times as much would be promised
            upgrades.yaml:34: Always_there.price: Nobody feels its first level: it makes nothing 7 % better that he has by then
            upgrades.yaml:39: Faint.price: Nobody feels its first level: it makes nothing 7 % better that he has by then
            upgrades.yaml:44: Leash.price: Nobody feels its first level: it makes nothing 7 % better that he has by then
            upgrades.yaml:50: Penny.price: Nobody feels its first level: it makes nothing 7 % better that he has by then
            upgrades.yaml:55: Tough_hoppers.price: Nobody feels its first level: it makes nothing 7 % better that he has by then
            upgrades.yaml:62: Unmet_hoppers.price: Nobody feels its first level: it makes nothing 7 % better that he has by then
            """,
            string.Join('\n', ContentCheck.Run()).Replace("configs/default/", ""));
    }

    /// <summary>
    /// The counterpart to the list above: a rule that is too strict, or that misreads sound
    /// content, shows up here as a finding. Whoever adds a rule has to keep this economy within it,
    /// and needs a row in economyfaults that breaks it, or nothing proves that the rule is ever
    /// applied.
    /// </summary>
    [Fact]
    public void The_economy_of_the_tests_keeps_the_rules()
    {
        using var log = new LogCapture();
        // Another folder than in the test above. Each test opens its own before it runs the check
        // and so doesn't depend on which of them ran first.
        Assets.Open(Path.Combine(SourceFolder.Root, "tests", "content", "economy"));

        // If this fails, the message of the assertion lists the findings, which name file, line
        // and column.
        Assert.Empty(ContentCheck.Run());
    }
}
