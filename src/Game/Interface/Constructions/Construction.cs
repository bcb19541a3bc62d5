/*
 * Shows one construction: its level, the skins that levels bring, the rate of its mines and a
 * button that buys the next level. ConstructionState finds its models by the widget's key and
 * works its values out from them when they are read. The button is a child whose OnBuy runs
 * Upgrade, which executes the command and then tells the rest of the game.
 */
namespace Grellix.Game;

/// <summary>One construction's level, what the next one brings, and the button that buys it.</summary>
public sealed record ConstructionWidget(string ConstructionKey) : Widget
{
    public string ViewReference { get; set; } = UiConstants.Views.Constructions.ConstructionView;
}

public interface IConstructionState : IViewState
{
    string ConstructionKey { get; }

    int Lvl { get; }

    int NextLvl { get; }

    int MaxLvl { get; }

    /// <summary>What its mines make in a minute, or will once it is built.</summary>
    BigDouble Rate { get; }

    /// <summary>Levels of its upgrades, and how many the next level asks for.</summary>
    int CurrentUpgrades { get; }

    int TotalUpgrades { get; }

    /// <summary>The skins that this level and the next one bring.</summary>
    string CurrentReward { get; }

    string NextReward { get; }

    bool HasAnyReward { get; }

    bool CanBuild { get; }

    bool CanUpgrade { get; }

    WidgetState CostButton { get; }
}

public sealed class ConstructionState : ViewState<ConstructionWidget>, IConstructionState
{
    readonly World world;
    readonly Computed<ConstructionModel> model;
    readonly Computed<UpgradeConstructionModel> upgradeModel;
    readonly ChildHolder costButton;

    [Inject] readonly BoostConstructionsModel boosts = null!;

    public ConstructionState(ConstructionsModel constructions, UpgradeConstructionsModel upgrades, World world)
    {
        this.world = world;
        model = new Computed<ConstructionModel>(Lifetime, () => constructions.Get(Widget.ConstructionKey));
        upgradeModel = new Computed<UpgradeConstructionModel>(Lifetime, () => upgrades.Get(Widget.ConstructionKey));
        // Three cases: blocked or at the highest level there is no button, Available gives one
        // that can be pressed, and any other type gives one that can't.
        costButton = Child(() => !CanUpgrade ? null : new CostButtonWidget(UpgradeModel.UpgradePrices, Widget.ConstructionKey)
        {
            Interactable = UpgradeModel.UpgradeAvailability.Type == UpgradeAvailabilityType.Available,
            OnBuy = Upgrade,
        });
    }

    public override string View => Widget.ViewReference;

    public ConstructionModel Model => model.Value;

    public UpgradeConstructionModel UpgradeModel => upgradeModel.Value;

    public string ConstructionKey => Widget.ConstructionKey;

    public int Lvl => Model.Lvl;

    public int NextLvl => Model.NextLvl;

    public int MaxLvl => Model.MaxLvl;

    public BigDouble Rate => boosts.Get(ConstructionKey).MinesPerMinute;

    public int CurrentUpgrades => UpgradeModel.CurrentUpgrades;

    /// <summary>
    /// Capped before the cast, so 3000000000 shows as 2147483647 and not as a wrong number.
    /// </summary>
    public int TotalUpgrades => (int)Math.Min(UpgradeModel.TotalUpgrades, int.MaxValue);

    /// <summary>
    /// The list counts from 0 and levels from 1: at level 3 the current reward is entry 2 and the
    /// next is entry 3. At level 0 the index is -1, which gives an empty text.
    /// </summary>
    public string CurrentReward => GetDropByLvl(Lvl - 1);

    public string NextReward => GetDropByLvl(Lvl);

    public bool HasAnyReward => Model.Def.dropRewards.Count > 0;

    public bool CanBuild => Model.CanBuild;

    public bool CanUpgrade => UpgradeModel.UpgradeAvailability.Type is not (UpgradeAvailabilityType.Blocked or UpgradeAvailabilityType.AtMaxLvl);

    public WidgetState CostButton => costButton.State;

    protected override void InitState() => world.PublishNextFrame(new ConstructionOpenedEvent(Widget.ConstructionKey));

    /// <summary>
    /// Of a lootbox only the first drop counts, and only if it is a skin. Outside the list the text
    /// is empty.
    /// </summary>
    string GetDropByLvl(int lvl) => lvl < 0 || lvl >= Model.Def.dropRewards.Count ? "" : Model.Def.dropRewards[lvl] switch
    {
        HeroSkinDropDef skin => skin.heroSkin,
        LootboxDropDef { drops: [HeroSkinDropDef skin, ..] } => skin.heroSkin,
        _ => "",
    };

    void Upgrade()
    {
        // Asked again at the tap, as the button was built from an earlier look.
        if (UpgradeModel.UpgradeAvailability.Type != UpgradeAvailabilityType.Available) return;
        world.Execute(new UpgradeConstructionCommand(Widget.ConstructionKey, 1));
        world.System<RightMomentSystem>().Built();
        // Lvl is read here, after the command, and not in the next frame when the event goes out.
        world.PublishNextFrame(new UpgradeConstructionEvent(Widget.ConstructionKey, Lvl));
    }
}

public sealed class ConstructionView : AutoView<IConstructionState>
{
    public ViewPanel costButton = new();
}
