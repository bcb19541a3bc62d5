/*
 * Gathers the strings by which the interface names its texts and templates, so that callers use a
 * constant instead of retyping a key. Text groups carry a TextsOf attribute whose patterns have a
 * {0} for the constant's value; Views and Video hold whole addresses that begin with "ui/".
 * UpgradeStyles and ColorKeys hold values that are handed to templates. There is no state and no
 * order of calls, and PaperOf is the one method. The compiler copies public constants into the
 * code that uses them, so other assemblies must be rebuilt when a value changes.
 */
namespace Grellix.Game;

/// <summary>Fixed keys of the interface: above all which template each view is drawn with.</summary>
public static partial class UiConstants
{
    /// <summary>Questions and messages of the alert dialog.</summary>
    [TextsOf("ALERT_TITLE_{0}", "ALERT_MESSAGE_{0}")]
    public static partial class Alert
    {
        /// <summary>
        /// Put into the two patterns of this group, the value reads ALERT_TITLE_UNIT_NO_DROP and
        /// ALERT_MESSAGE_UNIT_NO_DROP. One constant thus stands for a pair of texts, and changing
        /// its value moves both keys.
        /// </summary>
        public const string UNIT_NO_DROP = "UNIT_NO_DROP";
        public const string ADS_NOT_AVAILABLE = "ADS_NOT_AVAILABLE";
        public const string QUIT_GAME = "QUIT_GAME";
        /// <summary>
        /// One declaration makes two constants, and both take its public and const. Each still has
        /// its own pair of keys: ALERT_TITLE_IN_MINE goes with the first, ALERT_TITLE_IN_QUEST with
        /// the second.
        /// </summary>
        public const string IN_MINE = "IN_MINE", IN_QUEST = "IN_QUEST";
        public const string AT_STALL = "AT_STALL";
        public const string TO_EARN = "TO_EARN";

        /// <summary>Nobody can be caught for them.</summary>
        public const string GEMS = "GEMS";

        /// <summary>Who brings it lives behind something that comes first.</summary>
        public const string FIRST = "FIRST";
        public const string IN_LOAD = "IN_LOAD";
    }

    /// <summary>News over the place.</summary>
    [TextsOf("{0}")]
    public static partial class Messages
    {
        /// <summary>
        /// The pattern of this group is a bare {0}, so the value is already the full key, and
        /// nothing is put before or after it. The constant's name is shorter than the key, so
        /// search the texts by value.
        /// </summary>
        public const string CARGO_FULL = "MAINMENU_CARGO_FULL_MESSAGE";
        public const string CARGO_SWAPPED = "CARGO_SWAPPED_MESSAGE";
        public const string CARRIER_WAITS = "CARRIER_WAITS_MESSAGE";
        /// <summary>
        /// These keys do without the _MESSAGE ending that CARGO_SWAPPED_MESSAGE has. The ending
        /// can't be taken for granted when a key is guessed from a name.
        /// </summary>
        public const string CARGO_ABOUT = "CARGO_ABOUT", CARGO_ROOM = "CARGO_ROOM", CARGO_SELL = "CARGO_SELL";
        public const string CARRIER_ABOUT = "CARRIER_ABOUT";
        public const string UNITS_RUN_AWAY = "UNITS_RUN_AWAY_MESSAGE";
        public const string UNITS_KEEP_AWAY = "UNITS_KEEP_AWAY_MESSAGE";
        public const string NO_SWIMMING = "NO_SWIMMING_MESSAGE";
        public const string ONLY_BOAT = "ONLY_BOAT_MESSAGE";
        public const string UNITS_TOO_LARGE = "UNITS_TOO_LARGE_MESSAGE";
        public const string UNITS_ARMORED = "UNITS_ARMORED_MESSAGE";
        public const string UNITS_OPENED_SINGLY = "UNITS_OPENED_SINGLY_MESSAGE";
        public const string UNITS_ATTACK = "UNITS_ATTACK_MESSAGE";
        public const string UNITS_HIT_HARDER = "UNITS_HIT_HARDER_MESSAGE";
        public const string LOAD_AT_STAKE = "LOAD_AT_STAKE_MESSAGE";
        public const string LOAD_WORTH = "LOAD_WORTH_MESSAGE";
        /// <summary>
        /// Name and key share no word here. A search for GIANT_RULE finds the uses in code, and a
        /// search for BOSS_HITS finds the text.
        /// </summary>
        public const string GIANT_RULE = "BOSS_HITS";
        public const string GIANT_STAKE = "GIANT_STAKE_MESSAGE";
        public const string GIANT_STRIKES = "GIANT_STRIKES_MESSAGE";
        public const string GIANT_QUAKE = "GIANT_QUAKE_MESSAGE";
        public const string GIANT_WAITS = "GIANT_WAITS_MESSAGE";
        public const string GIANT_FAR = "GIANT_FAR_MESSAGE";
        public const string GIANT_LEAVES = "GIANT_LEAVES_MESSAGE";
        /// <summary>
        /// The key comes from the STARS_ family, like those of GIANT_CAUGHT, TORN_AWAY, TICKET,
        /// MEDAL and TICKETS_LATER further down. The names leave that prefix out, so it shows in
        /// the values alone.
        /// </summary>
        public const string SURROUNDED = "STARS_ADVICE";
        public const string FOG_HURTS = "FOG_HURTS_MESSAGE";
        public const string FOG_TAKES_LOAD = "FOG_TAKES_LOAD_MESSAGE";
        public const string HEALTH_LOW = "HEALTH_LOW_MESSAGE";
        public const string LEVEL_NEXT = "LEVEL_UP_NEXT";
        public const string ZONE_ABOUT = "ZONE_ABOUT";
        public const string WET_ARMS = "WET_ARMS_MESSAGE";
        public const string LURE_ONE = "LURE_ONE_MESSAGE";
        public const string TOO_STRONG = "TOO_STRONG_MESSAGE";
        public const string TOO_TRICKY = "TOO_TRICKY_MESSAGE";
        public const string RESEARCHED = "RESEARCHED_MESSAGE";
        public const string RESEARCH_HELD = "RESEARCH_HELD_MESSAGE";
        /// <summary>
        /// The key begins with the characters of RESEARCH_HELD but names a text of its own. A blind
        /// search and replace on the shorter name would change this one too.
        /// </summary>
        public const string RESEARCH_HELD_FOR_LABORATORY = "RESEARCH_HELD_FOR_LABORATORY_MESSAGE";
        public const string WARDROBE_MISSING = "WARDROBE_MISSING_MESSAGE";
        public const string COSTUME_KEPT = "COSTUME_KEPT_MESSAGE";
        /// <summary>
        /// The small letters belong to the key. Strings compare by case in C#, so FOCUS_GATE_OPENED
        /// would be a different key from FOCUS_gate_opened.
        /// </summary>
        public const string GATE_OPENED = "FOCUS_gate_opened";
        /// <summary>
        /// GATE_OPENED_MESSAGE is the key of the far gate, although the constant GATE_OPENED above
        /// looks as if it would hold it. Check the value before swapping one for the other.
        /// </summary>
        public const string FAR_GATE_OPENED = "GATE_OPENED_MESSAGE";
        public const string GATE_EARNED = "GATE_EARNED_MESSAGE";
        public const string UNIT_FREE = "UNIT_FREE_MESSAGE";
        public const string RARE_HELD = "RARE_HELD_MESSAGE";
        public const string RARE_CATCH = "RARE_CATCH_MESSAGE";
        public const string BOOSTER = "BOOSTER_MESSAGE";
        public const string BOOSTER_OVER = "BOOSTER_OVER_MESSAGE";
        public const string BOOSTER_LEFT = "BOOSTER_LEFT_MESSAGE";
        /// <summary>
        /// The prefix is written out because this group's pattern adds nothing. In NewButtons the
        /// pattern NEW_BUTTON_{0} supplies it, and this value would come out there as
        /// NEW_BUTTON_NEW_BUTTON_Event.
        /// </summary>
        public const string EVENT_NOW = "NEW_BUTTON_Event";
        public const string NEW_PLANETS = "NEW_PLANETS";
        public const string PLANETS_AT_HOME = "PLANETS_AT_HOME";
        public const string OFFER = "NEW_BUTTON_Offer";
        public const string WHEEL = "NEW_BUTTON_Wheel";
        /// <summary>
        /// Extends the key of EVENT_NOW by _Soon. Compare the two as whole strings, since a test
        /// for the beginning NEW_BUTTON_Event matches both.
        /// </summary>
        public const string EVENT_SOON = "NEW_BUTTON_Event_Soon";
        public const string EVENT_BEGINS = "EVENT_BEGINS";
        public const string SOLD_AT_NEST = "SOLD_AT_NEST_MESSAGE";
        public const string SPICED = "SPICED_MESSAGE";
        public const string SOLD_AT_COCOON = "SOLD_AT_COCOON_MESSAGE";
        public const string COSTUME_WAITS = "COSTUME_WAITS_MESSAGE";
        public const string REWARD = "REWARD_MESSAGE";
        /// <summary>
        /// PIECES, PART_FOUND, PART_FLIES and PART_TO_SELL leave out the QUEST_ that their keys
        /// begin with, while QUEST_TAKEN keeps it in its name.
        /// </summary>
        public const string PIECES = "QUEST_PIECES";
        public const string PART_FOUND = "QUEST_PART_FOUND";
        public const string PART_FLIES = "QUEST_PART_FLIES";
        public const string QUEST_TAKEN = "QUEST_TAKEN";

        /// <summary>The same of what is money elsewhere, and counts once it is sold.</summary>
        public const string PART_TO_SELL = "QUEST_PART_TO_SELL";
        public const string NEXT_PIECE = "WELCOME_BACK_NEXT";
        public const string OUTRUN = "CHASE_OUTRUN_MESSAGE";
        public const string TOO_WEAK = "CHASE_TOO_WEAK_MESSAGE";
        public const string TIRES = "CHASE_TIRES_MESSAGE";
        /// <summary>
        /// Takes its value from StepTexts, so two names stand for one text and a change there
        /// reaches this group as well. StepTexts.WARM has to stay a constant: a static readonly
        /// field or a property would not compile here.
        /// </summary>
        public const string WARM_UP = StepTexts.WARM;
        /// <summary>
        /// The value keeps just one word of the name, as COLD_ARMS becomes CHASE_COLD_MESSAGE. The
        /// other constants around it with a CHASE_ key repeat their whole name between the prefix
        /// and _MESSAGE.
        /// </summary>
        public const string COLD_ARMS = "CHASE_COLD_MESSAGE";
        public const string RUN_ALONG = "CHASE_RUN_ALONG_MESSAGE";
        public const string RUN_IN = "CHASE_RUN_IN_MESSAGE";
        public const string CATCH_TIME_EXCEEDED = "MAIN_CATCH_TIME_EXCEEDED";
        public const string BRING_HOME = "EVENT_BRING_HOME";
        public const string GIANT_BOWS = "GIANT_BOWS";

        /// <summary>The same of the last giant, whom no larger one follows.</summary>
        public const string KING_BOWS = "KING_BOWS";

        /// <summary>The same on a planet, which is won with him.</summary>
        public const string GIANT_CAUGHT = "STARS_GIANT_CAUGHT";
        public const string MORE_TENTACLES = "MORE_TENTACLES";
        public const string DEAR_UPGRADE = "DEAR_UPGRADE";
        /// <summary>
        /// The key has an EVENT_ that the name drops, as with BRING_HOME, HELPER_BRINGS, CAME_HOME
        /// and PASSED. Read alone, the name doesn't tell that the text belongs to an event.
        /// </summary>
        public const string NONE_HERE = "EVENT_NONE_HERE";
        public const string HELPER_BRINGS = "EVENT_HELPER_BRINGS";
        public const string CAME_HOME = "EVENT_CAME_HOME";
        public const string PASSED = "EVENT_PASSED";
        /// <summary>
        /// A literal, unlike the values in NewButtons that are made with nameof. Renaming a member
        /// of HudButton leaves this key as it is.
        /// </summary>
        public const string MISSIONS = "NEW_BUTTON_Missions";
        public const string MISSIONS_OVER = "MISSIONS_OVER";
        public const string UPGRADES_WAIT = "UPGRADES_WAIT";
        public const string WARDROBE_SELLS = "WARDROBE_SELLS";
        public const string READY = "READY_MESSAGE";

        /// <summary>The same on a planet, where no upgrade of home helps.</summary>
        public const string TORN_AWAY = "STARS_TORN_AWAY";

        public const string TICKET = "STARS_TICKET";

        /// <summary>What there is to do after a flight.</summary>
        public const string MEDAL = "STARS_MEDAL", TICKETS_LATER = "STARS_TICKETS_LATER";
    }

    /// <summary>What the mission of being there says on any other day.</summary>
    [TextsOf("{0}")]
    public static class Missions
    {
        /// <summary>
        /// The key speaks of a login where the name speaks of being here; DONE and LATER tell this
        /// text from the next. The class is not partial, so a further constant has to be added in
        /// this body.
        /// </summary>
        public const string WAS_HERE = "MISSION_LOGIN_DONE";
        public const string TO_COME = "MISSION_LOGIN_LATER";
    }

    /// <summary>What a new button is for.</summary>
    [TextsOf("NEW_BUTTON_{0}")]
    public static class NewButtons
    {
        /// <summary>
        /// nameof turns the member's name into the text "Shop" at compile time, and the group's
        /// pattern makes NEW_BUTTON_Shop of it. Renaming the member of HudButton therefore changes
        /// the key too, and the text must be renamed with it. If the member is removed, the build
        /// stops here.
        /// </summary>
        public const string SHOP = nameof(HudButton.Shop);
        public const string LETTERS = nameof(HudButton.Letters);
        public const string JAR = nameof(HudButton.Jar);
        public const string CARDS = nameof(HudButton.Cards);
        public const string RANKS = nameof(HudButton.Ranks);
        /// <summary>
        /// Alert has a GEMS too, with the value "GEMS" where this one gives "Gems". The enclosing
        /// class tells them apart, and their values can't stand in for each other.
        /// </summary>
        public const string GEMS = nameof(HudButton.Gems);
    }

    /// <summary>Labels of buttons that show their prices.</summary>
    [TextsOf("{0}")]
    public static partial class PopupButtonKeys
    {
        /// <summary>
        /// Under a bare {0} pattern the value is the whole key, here in mixed case although the
        /// name is in capitals. Passing the constant's own name would ask for COLLECT instead of
        /// Collect.
        /// </summary>
        public const string COLLECT = "Collect";
        public const string OPEN = "Open";
        public const string COMPLETE = "Complete";
        public const string REPAIR = "Repair";
        public const string SKIP = "Skip";
        public const string CLAIM = "Claim";
        /// <summary>
        /// The underscore of the name is gone from the value: HAND_IN stands for HandIn, as
        /// CRAFT_GOLDEN stands for CraftGolden. Turning a name into its key takes more than a
        /// change of case.
        /// </summary>
        public const string HAND_IN = "HandIn";
        /// <summary>
        /// The one value of this group in capitals with a prefix. It has the form of the QUEST_
        /// keys in Messages rather than that of Collect or Open.
        /// </summary>
        public const string SHOW = "QUEST_SHOW";
        public const string UPGRADE = "Upgrade";
        public const string EXCHANGE = "Exchange";
        public const string EVOLVE = "Evolve";
        public const string GROW = "Grow";
        public const string CRAFT = "Craft";
        public const string CRAFT_GOLDEN = "CraftGolden";
        public const string KEEP = "Keep";
        public const string REPLACE = "Replace";
    }

    /// <summary>What views tell their templates as "style".</summary>
    public static partial class UpgradeStyles
    {
        /// <summary>
        /// Written with a capital, while ColorKeys.Default is "default". The two are different
        /// strings, so a style can't be passed where a colour key is expected.
        /// </summary>
        public const string Default = "Default";
        public const string Special = "Special";
    }

    /// <summary>What views tell their templates as "color_key".</summary>
    public static partial class ColorKeys
    {
        /// <summary>
        /// The values of this group begin with a small letter and the names with a capital.
        /// nameof(Blocked) would give "Blocked" and not "blocked", so use the constant's value.
        /// </summary>
        public const string Default = "default";
        public const string Blocked = "blocked";

        /// <summary>A price that is only read.</summary>
        public const string Asked = "asked";
    }

    /// <summary>Films, by the address of their screen.</summary>
    public static partial class Video
    {
        /// <summary>
        /// Zone3 is written without a space, though the other words of the address are set apart.
        /// The address is used as it stands, so the spacing matters.
        /// </summary>
        public const string Zone3Intro = "ui/Video/Zone3 Intro Video View";
    }

    /// <summary>The templates by their addresses.</summary>
    public static partial class Views
    {
        /// <summary>
        /// Spaces are part of an address. Nothing derives an address from the constant's name, so
        /// renaming a constant leaves its template alone, and a moved or renamed template needs its
        /// string changed here.
        /// </summary>
        public const string LootboxOverlay = "ui/Lootbox Overlay View";
        public const string BlackOverlay = "ui/Black Overlay View";
        public const string DeepOverlay = "ui/Deep Overlay View";
        /// <summary>
        /// Ends without the word View, unlike the other overlays. Adding it for the sake of
        /// uniformity would name another address.
        /// </summary>
        public const string OpaqueOverlay = "ui/Opaque Overlay";
        public const string TransparentOverlay = "ui/Transparent Overlay View";
        /// <summary>
        /// Begins with the whole address of TransparentOverlay and adds a suffix. Code that tells
        /// the two apart must compare the full string, not its beginning.
        /// </summary>
        public const string TransparentOverlayNoRaycastBlocks = "ui/Transparent Overlay View No Raycast Blocks";
        public const string CostButton = "ui/Cost Button View";
        public const string CostButtonBig = "ui/Cost Button View Big";
        public const string CostButtonOfRow = "ui/Cost Button View Row";
        public const string CostButtonOfSeveral = "ui/Cost Button View Several";
        /// <summary>
        /// Artefacts has a constant of the same name with another address, and Cards has its own
        /// CardCostEntitledButton. Inside Artefacts the bare name means the one declared there,
        /// since an inner class hides the names of the outer one.
        /// </summary>
        public const string CostEntitledButton = "ui/Cost Entitled Button View";
        public const string Popup = "ui/Popup View";
        public const string SpecialPopup = "ui/Special Popup View";
        public const string PopupButtonPositive = "ui/Popup Button Positive";
        public const string PopupButtonNegative = "ui/Popup Button Negative";
        public const string PopupButtonSmall = "ui/Popup Button View Small";
        public const string PopupHeaderTab = "ui/Popup Header Tab View";
        public const string Grouping = "ui/Grouping View";
        public const string GroupingDivided = "ui/Grouping View Divided";
        public const string PlayerDeadScreen = "ui/Player Dead Screen View";
        public const string UINotificationMessageView = "ui/UI Notification Message View";
        public const string ScreenView = "ui/Screen View";
        /// <summary>
        /// Also the beginning of the address of PopupButtonSmall, which adds Small after it. The
        /// positive and negative buttons have no View in their addresses at all.
        /// </summary>
        public const string PopupButtonView = "ui/Popup Button View";
        public const string CameraFocusView = "ui/Camera Focus View";
        public const string GateFocusView = "ui/Gate Focus View";
        public const string ConfirmationScreen = "ui/Confirmation Screen View";
        /// <summary>
        /// The address of CameraFocusView with a suffix. The two constants stand apart in this
        /// list, so remember the second when the template's folder changes.
        /// </summary>
        public const string CameraFocusViewNoContinue = "ui/Camera Focus View No Continue";
        public const string AlertDialog = "ui/Alert Dialog";
        public const string CollectCurrenciesPopup = "ui/Collect Currencies Popup View";
        public const string CollectCurrenciesCleanPopup = "ui/Collect Currencies Clean Popup View";
        /// <summary>
        /// Written as one word without spaces, unlike its neighbours. The RV of the name is also
        /// the beginning of the address after "ui/".
        /// </summary>
        public const string RVButtonView = "ui/RVOfferUpgradesButtonView";
        /// <summary>
        /// Big comes before View here, but after it in CostButtonBig, and Small comes after it in
        /// PopupButtonSmall. The address of a variant can't be built by adding a word at a fixed
        /// place.
        /// </summary>
        public const string PopupButtonBig = "ui/Popup Button Big View";
        public const string FadeOut = "ui/Fade Out";
        public const string UpgradesSubcategoryRequirement = "ui/Upgrades Subcategory Requirement View";
        /// <summary>
        /// Declared directly in Views although its address lies in the folder of the Constructions
        /// class. That class has a ConstructionUpgradesView besides, which is another template:
        /// Construction Upgrades View against Construction Upgrades Tab View.
        /// </summary>
        public const string UpgradesTab = "ui/Constructions/Construction Upgrades Tab View";
        public const string LoadingScreen = "ui/Loading Screen";

        /// <summary>
        /// From here on addresses are grouped in nested classes and reached through the chain of
        /// names, as in UiConstants.Views.UnitFarms.UnitFarmCropView. The class takes no part in
        /// the address: each string is written out whole, so moving a constant to another class
        /// changes its callers but not its template.
        /// </summary>
        public static class UnitFarms
        {
            public const string UnitFarmConstructionView = "ui/UnitFarms/Unit Farm Construction View";
            public const string UnitFarmCropView = "ui/UnitFarms/Unit Farm Crop View";
        }

        /// <summary>
        /// The class has no folder of its own: its address lies in ui/Reactors, beside those of the
        /// Reactors class. Moving that folder therefore touches both classes.
        /// </summary>
        public static class LevelBosses
        {
            public const string LevelBossView = "ui/Reactors/Level Boss View";
        }

        public static class Locations
        {
            /// <summary>
            /// Ends in Item without View, where most items of the other groups end in Item View.
            /// </summary>
            public const string LocationItem = "ui/Locations/Location Item";
        }

        public static class Constructions
        {
            public const string ConstructionView = "ui/Constructions/Construction View";
            public const string ConstructionMineView = "ui/Constructions/Construction Mine View";
            public const string ConstructionDescriptionView = "ui/Constructions/Construction Description View";
            /// <summary>
            /// Mine, Manual Mine and Manual Mine Prepare are three separate addresses that differ
            /// by the words put in. Read the string to its end before swapping one for another.
            /// </summary>
            public const string ConstructionManualMineView = "ui/Constructions/Construction Manual Mine View";
            public const string ConstructionManualMinePrepareView = "ui/Constructions/Construction Manual Mine Prepare View";
            public const string ConstructionUpgradesView = "ui/Constructions/Construction Upgrades View";
            /// <summary>
            /// Biom is spelled alike in the constant and in the address. Changing the spelling of
            /// the string here alone would point to another address.
            /// </summary>
            public const string ConstructionBiomView = "ui/Constructions/Construction Biom View";
            public const string GrowButton = "ui/Constructions/Grow Button View";
            /// <summary>
            /// This one and GrowButton don't repeat the word Construction, in the name or in the
            /// last part of the address. Only the folder shows that they belong here.
            /// </summary>
            public const string LaterSizeView = "ui/Constructions/Later Size View";
            public const string ConstructionPrestigeView = "ui/Constructions/Construction Prestige View";
        }

        /// <summary>
        /// The addresses lie in the Partner Game folder, and no part of the class name appears in
        /// them. To find the templates, search for the folder and not for the class.
        /// </summary>
        public static class DazuvudOruzer
        {
            public const string DazuvudOruzerPopupView = "ui/Partner Game/Partner Game Popup View";
            public const string DazuvudOruzerButtonView = "ui/Partner Game/Partner Game Button View";
        }

        public static class HeroSkins
        {
            /// <summary>
            /// Singular in the name, plural in the address: Hero Skins Popup View.
            /// HeroSkinsEquipButton has it the other way round, with Hero Skin Equip Button View.
            /// </summary>
            public const string HeroSkinPopup = "ui/Hero Skins/Hero Skins Popup View";
            public const string HeroSkinItem = "ui/Hero Skins/Hero Skin Item View";
            public const string HeroSkinItemMenu = "ui/Hero Skins/Hero Skin Item Menu View";
            public const string HeroSkinStatsItem = "ui/Hero Skins/Hero Skin Stats Item View";
            public const string HeroSkinsEquipButton = "ui/Hero Skins/Buttons/Hero Skin Equip Button View";
            /// <summary>
            /// The name ends in Button but the address doesn't. There the folder Buttons says it,
            /// which holds the equip button as well.
            /// </summary>
            public const string HeroSkinsAchievementButton = "ui/Hero Skins/Buttons/Hero Skin Achievement View";
            public const string HeroSkinDescription = "ui/Hero Skins/Hero Skin Description View";
        }

        /// <summary>
        /// What lies in ui/Mines is kept here. The views of a mine as a construction,
        /// ConstructionMineView and the two manual ones, are in Constructions.
        /// </summary>
        public static class Mines
        {
            public const string CollectAllMinesButton = "ui/Mines/Collect All Mines Button View";
            public const string InvestmentMineMessage = "ui/Mines/Investment Mine Message View";
            public const string TimerBasedMinesView = "ui/Mines/Timer Based Mines View";
        }

        public static class Effects
        {
            /// <summary>
            /// World has a DamageEffectWorldView with an address of its own. Changing this template
            /// leaves that one as it is.
            /// </summary>
            public const string DamageEffectView = "ui/Effects/Damage Effect View";
        }

        /// <summary>
        /// Class and folder differ: the address lies in Stats Menu. The button that goes by the
        /// name of StatsButtonView is in MainMenu.
        /// </summary>
        public static class Stats
        {
            public const string StatsMenuItemView = "ui/Stats Menu/Stats Menu Item View";
        }

        /// <summary>
        /// There is no folder for the icons, and the three addresses lie directly under "ui/".
        /// UnitCurrencyIcon of World is another template in the World folder.
        /// </summary>
        public static class Icons
        {
            public const string UpgradeIcon = "ui/Upgrade Icon View";
            public const string CurrencyIcon = "ui/Currency Icon View";
            public const string ExpIcon = "ui/Exp Icon View";
        }

        public static class Settings
        {
            public const string SettingsToggle = "ui/Settings/Settings Toggle View";
            public const string SettingsDetailedToggle = "ui/Settings/Settings Detailed Toggle View";
            public const string SettingsSwitcher = "ui/Settings/Settings Switcher View";
            /// <summary>
            /// GamesServices.GpgsButton and IOSCloudStorage.CloudStorageButton repeat this address
            /// letter by letter. A change to the template shows in all three uses, and if it moves,
            /// the three strings must be changed by hand, as none refers to another.
            /// </summary>
            public const string SettingsButton = "ui/Settings/Settings Button View";
            /// <summary>
            /// A template of its own that starts with the address of SettingsButton. Changes made
            /// to the plain button's string don't reach it.
            /// </summary>
            public const string SettingsButtonMinigame = "ui/Settings/Settings Button View Minigame";
            public const string SettingsUnstuckButton = "ui/Settings/Settings Unstuck Button View";
            /// <summary>
            /// The name drops the word Settings, which the address has twice: as folder and as the
            /// first word of the template. PlayerId is written without a space there, as is
            /// GameVersion in the next one.
            /// </summary>
            public const string PlayerId = "ui/Settings/Settings PlayerId View";
            public const string GameVersion = "ui/Settings/Settings GameVersion View";
            public const string SupportPopupView = "ui/Settings/Support Popup View";
        }

        public static class GamesServices
        {
            public const string GpgsButton = "ui/Settings/Settings Button View";
        }

        public static class IOSCloudStorage
        {
            /// <summary>
            /// Equal to SettingsButton and GpgsButton as a string. Comparing addresses can't tell
            /// which of the three buttons is meant, so keep that knowledge elsewhere.
            /// </summary>
            public const string CloudStorageButton = "ui/Settings/Settings Button View";
        }

        public static class Upgrades
        {
            public const string UpgradesMenu = "ui/Upgrades Menu/Upgrades Menu View";
            public const string Bg = "ui/Upgrades Menu/Bg View";
            /// <summary>
            /// Group B ends the addresses of the normal, the maxed and the blocked item. The medal,
            /// reactor, level boss, investigation and shared items have no such ending, so it must
            /// not be added for them.
            /// </summary>
            public const string UpgradesMenuItem = "ui/Upgrades Menu/Upgrades Menu Item View Group B";
            public const string UpgradesMenuMaxedItem = "ui/Upgrades Menu/Upgrades Menu Maxed Item View Group B";
            public const string UpgradesMenuBlockedItem = "ui/Upgrades Menu/Upgrades Menu Blocked Item View Group B";
            /// <summary>
            /// MedalShop has a MedalUpgradeView with another address. This one is the item in the
            /// upgrades menu, and its address has the plural Medal Upgrades where the name has the
            /// singular.
            /// </summary>
            public const string MedalUpgradeItemView = "ui/Upgrades Menu/Medal Upgrades Menu Item View";
            public const string MedalUpgradeMaxedView = "ui/Upgrades Menu/Medal Upgrades Menu Maxed Item View";
            public const string UpgradesReactorMenuItem = "ui/Upgrades Menu/Upgrades Reactor Menu Item View";
            /// <summary>
            /// Maxed stands before Item in the addresses of this class, as in Upgrades Reactor Menu
            /// Maxed Item View. In World it is added at the very end.
            /// </summary>
            public const string UpgradesReactorMenuMaxedItem = "ui/Upgrades Menu/Upgrades Reactor Menu Maxed Item View";
            public const string UpgradesLevelBossMenuItem = "ui/Upgrades Menu/Upgrades Level Boss Menu Item View";
            public const string UpgradesLevelBossMenuMaxedItem = "ui/Upgrades Menu/Upgrades Level Boss Menu Maxed Item View";
            public const string InvestigationMenuItem = "ui/Upgrades Menu/Investigation Menu Item View";
            /// <summary>
            /// Name and address order their words differently: MaxedMenuItem against Menu Maxed
            /// Item. The constant above has the plain form, Investigation Menu Item View.
            /// </summary>
            public const string InvestigationMaxedMenuItem = "ui/Upgrades Menu/Investigation Menu Maxed Item View";
            public const string UpgradesMenuSharedItem = "ui/Upgrades Menu/Upgrades Menu Shared Item View";
            public const string BetterElsewhere = "ui/Upgrades Menu/Better Elsewhere View";
            public const string SeveralLevels = "ui/Upgrades Menu/Several Levels View";
            public const string VisualGroup = "ui/Upgrades Menu/Visual Group Label View";
            /// <summary>
            /// A template beside VisualGroup and not a variant by suffix: Laboratory is put before
            /// Label. Cutting the end off this address doesn't give the other one.
            /// </summary>
            public const string VisualGroupLaboratory = "ui/Upgrades Menu/Visual Group Laboratory Label View";
        }

        /// <summary>
        /// The folder is Exchanger Menu, while the class has the plural. Chain exchangers have both
        /// a class and a folder of their own further down.
        /// </summary>
        public static class Exchangers
        {
            public const string ExchangerMenuItem = "ui/Exchanger Menu/Exchanger Menu Item View";
        }

        public static class Quests
        {
            /// <summary>
            /// Rework is part of this address but not of the name. QuestReworkWindowView below
            /// holds Quest Rework Window View, the same words in another order, so the two are
            /// easily taken for each other.
            /// </summary>
            public const string QuestWindowView = "ui/Quests/Rework Quest Window View";
            /// <summary>
            /// The address of QuestWindowView with No Reward added. If the first is moved or
            /// renamed, this string has to be changed as well.
            /// </summary>
            public const string QuestWindowViewNoReward = "ui/Quests/Rework Quest Window View No Reward";
            public const string QuestElementView = "ui/Quests/Rework Quest Element View";
            public const string QuestElementSmallView = "ui/Quests/Rework Quest Element Small View";
            public const string QuestPartElementView = "ui/Quests/Quest Part Element View";
            public const string QuestUpgradesElementView = "ui/Quests/Quest Upgrades Element View";
            public const string QuestWorldElementView = "ui/Quests/Quest World Element View";
            /// <summary>
            /// The address has the plural Quests and the word Rework, and the name has neither. A
            /// search of the templates for Quest Panel View finds nothing here.
            /// </summary>
            public const string QuestPanelView = "ui/Quests/Rework Quests Panel View";
            public const string TaskTabs = "ui/Quests/Task Tabs View";
            /// <summary>
            /// The shortest of the quest addresses. Those for upgrade, rocket, part and winter put
            /// their word between Quest and View, so none of them begins with this whole string.
            /// </summary>
            public const string QuestView = "ui/Quests/Quest View";
            public const string QuestUpgradeView = "ui/Quests/Quest Upgrade View";
            public const string QuestRocketView = "ui/Quests/Quest Rocket View";
            public const string QuestPartView = "ui/Quests/Quest Part View";
            public const string QuestFilmButton = "ui/Quests/Quest Film Button View";
            public const string QuestWinterView = "ui/Quests/Quest Winter View";
            public const string QuestMainRocketView = "ui/Quests/Quest Main Rocket View";
            /// <summary>
            /// Element in the name is Goal in the address. The elements of parts, upgrades and
            /// world keep the word Element in theirs.
            /// </summary>
            public const string QuestGateElementView = "ui/Quests/Quest Gate Goal View";
            public const string QuestReworkWindowView = "ui/Quests/Quest Rework Window View";
            public const string QuestReworkItemView = "ui/Quests/Quest Rework Item View";
            public const string QuestReworkToastView = "ui/Quests/Quest Rework Toast View";
            public const string GlobalQuestWindowView = "ui/Quests/Global Quest Window View";
        }

        /// <summary>
        /// The freezing effect is kept here with its folder and not in Effects. The notifier for
        /// the main menu, TemperatureNotifier, is in MainMenu.
        /// </summary>
        public static class Temperature
        {
            public const string TemperatureView = "ui/Temperature/Temperature View";
            public const string FreezingEffectView = "ui/Temperature/Freezing Effect View";
        }

        public static class MedalShop
        {
            public const string MedalShopTabView = "ui/MedalShop/Medal Shop Tab View";
            public const string MedalShopView = "ui/MedalShop/Medal Shop View";
            /// <summary>
            /// Differs from the next address by a single s: Medal Upgrade View against Medal
            /// Upgrades View. A slip between them still compiles, since both are plain strings.
            /// </summary>
            public const string MedalUpgradeView = "ui/MedalShop/Medal Upgrade View";
            public const string MedalUpgradesView = "ui/MedalShop/Medal Upgrades View";
        }

        public static class UnitZones
        {
            /// <summary>
            /// World.UnitZoneTimerView is the counterpart for the world, at ui/World/Unit Zone
            /// Timer World View. The two share no folder and have to be moved separately.
            /// </summary>
            public const string TimerInfoView = "ui/UnitZones/Unit Zone Timer Info View";
        }

        /// <summary>
        /// Inside Views the bare name World means this class and hides a type of the same name from
        /// outside. Code placed in Views that needs such a type has to qualify it.
        /// </summary>
        public static class World
        {
            public const string UnitCurrencyEffectView = "ui/World/Unit Currency Effect View";
            public const string UnitHealthBar = "ui/World/Unit Health Bar View";
            public const string UnitAdBlock = "ui/World/Unit Ad Block View";
            public const string UnitCurrencyIcon = "ui/World/Unit Currency Icon View";
            public const string HeroExperienceEffect = "ui/World/Hero Experience Effect View";
            /// <summary>
            /// Multiplied follows View in the address, so it starts with the whole address of
            /// HeroExperienceEffect. Compare full strings when telling them apart.
            /// </summary>
            public const string HeroExperienceEffectMultiplied = "ui/World/Hero Experience Effect View Multiplied";
            public const string HeroCargoEffect = "ui/World/Hero Cargo Effect View";
            public const string PlayerHealthView = "ui/World/Player Health View";
            public const string BotCargoView = "ui/World/Bot Cargo View";
            public const string SaleSumWorldView = "ui/World/Sale Sum World View";
            public const string DelayedCurrencyView = "ui/World/Delayed Currency View";
            public const string AnimatedCurrencyView = "ui/World/Animated Currency View";
            /// <summary>
            /// Fast stands first, so this address doesn't begin like AnimatedCurrencyView but does
            /// end like it. A search for Animated Currency View finds both.
            /// </summary>
            public const string FastAnimatedCurrencyView = "ui/World/Fast Animated Currency View";
            public const string GateWorldView = "ui/World/Gate World View";
            /// <summary>
            /// The quest tracker stands in the middle of the name and at the end of the address,
            /// after Gate World View. GateDescriptionWorldView puts its word in the middle in both.
            /// </summary>
            public const string GateQuestTrackerWorldView = "ui/World/Gate World View Quest Tracker";
            public const string GateDescriptionWorldView = "ui/World/Gate Description World View";
            public const string CampfireWorldView = "ui/World/Campfire World View";
            /// <summary>
            /// The plain address with Maxed at the end. Amplifier and Winter Base are paired in the
            /// same way, and if one of a pair is renamed, the other string must follow by hand.
            /// </summary>
            public const string CampfireWorldViewMaxed = "ui/World/Campfire World View Maxed";
            public const string AmplifierWorldView = "ui/World/Amplifier World View";
            public const string AmplifierWorldViewMaxed = "ui/World/Amplifier World View Maxed";
            public const string ConstructionWorldViewContainer = "ui/World/Construction World View Container";
            public const string SubscriptionWorldView = "ui/World/Subscription World View";
            /// <summary>
            /// What the name calls New is _V1 in the address, joined to View by an underscore and
            /// without a space. The plain SubscriptionWorldView is its beginning.
            /// </summary>
            public const string SubscriptionWorldViewNew = "ui/World/Subscription World View_V1";
            public const string UnitZoneTimerView = "ui/World/Unit Zone Timer World View";
            public const string UnitZoneUnlockView = "ui/World/Unit Zone Unlock World View";
            public const string PortalWorldView = "ui/World/Portal World View";
            public const string DamageEffectWorldView = "ui/World/Damage Effect World View";
            public const string FogAreaView = "ui/World/Fog Area World View";
            /// <summary>
            /// The name leaves out World, while the address ends in World View. Its maxed
            /// counterpart does the same and then adds Maxed.
            /// </summary>
            public const string WinterBaseView = "ui/World/Winter Base World View";
            public const string WinterBaseViewMaxed = "ui/World/Winter Base World View Maxed";
            public const string TeleportWorldView = "ui/World/Teleport World View";
            public const string IntroCinematicStartWorldView = "ui/World/Intro Cinematic Start World View";
            public const string MinigameWorldView = "ui/World/Minigame World View";
            public const string LockedConstructionWorldView = "ui/World/Locked Construction World View";
            /// <summary>
            /// World stands twice on purpose of the pattern: once as the end of Ice World and once
            /// in the ending World View. Removing the repetition would give another address.
            /// </summary>
            public const string TeleportToIceWorldWorldView = "ui/World/Teleport To Ice World World View";
            /// <summary>
            /// The address has neither Room nor World before View, though the name has both. The
            /// next one, for the lab, drops Room but keeps World.
            /// </summary>
            public const string TeleportToUtilityRoomWorldView = "ui/World/Teleport To Utility View";
            public const string TeleportToLabRoomWorldView = "ui/World/Teleport To Lab World View";
            public const string UnitFarmUnlockView = "ui/World/Unit Farm Unlock World View";
            public const string MarketUnlockView = "ui/World/Market Unlock World View";
            public const string NeededBuildingView = "ui/World/Needed Building View";
            /// <summary>
            /// Unlike NeededBuildingView the name has no View at its end, though the address has
            /// it.
            /// </summary>
            public const string NeededHorn = "ui/World/Needed Horn View";
        }

        public static class Computer
        {
            public const string ComputerMenuTab = "ui/Computer/Computer Header Tab View";
            public const string ComputerItemRouletteView = "ui/Computer/Computer Item Roulette View";
            public const string ComputerItemStatView = "ui/Computer/Computer Item Stat View";
            public const string ComputerItemView = "ui/Computer/Computer Item View";
            public const string ComputerRerollItemView = "ui/Computer/Computer Reroll Item View";
            /// <summary>
            /// ComputerItemRouletteView is another template, with Item put between.
            /// ComputerRerollItemView is a third, and its word is Reroll, not Roulette.
            /// </summary>
            public const string ComputerRouletteView = "ui/Computer/Computer Roulette View";
            public const string ComputerView = "ui/Computer/Computer View";
        }

        /// <summary>
        /// Most names here leave out the word Artefact, which their addresses repeat. Item or Plan
        /// mean something only together with the class, so write Artefacts.Item where they are
        /// used.
        /// </summary>
        public static class Artefacts
        {
            public const string Plan = "ui/Artefacts/Artefact Plan View";
            public const string Material = "ui/Artefacts/Artefact Material View";
            public const string BoostItem = "ui/Artefacts/Artefact Boost Item View";
            /// <summary>
            /// Current comes before Artefact in the address, as in CurrentItem. The addresses with
            /// and without it begin differently but end alike.
            /// </summary>
            public const string CurrentBoostItem = "ui/Artefacts/Current Artefact Boost Item View";
            public const string Item = "ui/Artefacts/Artefact Item View";
            public const string CurrentItem = "ui/Artefacts/Current Artefact Item View";
            public const string CostEntitledButton = "ui/Artefacts/Artefact Cost Entitled Button View";
            /// <summary>
            /// Stands beside CostEntitledButton of this class. Both have addresses in ui/Artefacts
            /// and don't use the cost buttons declared directly in Views.
            /// </summary>
            public const string CostNormalButton = "ui/Artefacts/Artefact Cost Normal Button View";
            public const string CraftConfirmation = "ui/Artefacts/Artefact Craft Confirmation View";
            public const string RarityItem = "ui/Artefacts/Artefact Rarity Item View";
            public const string ReplaceButton = "ui/Artefacts/Artefact Replace Button View";
        }

        public static class AdOffer
        {
            public const string AdOfferView = "ui/Ad Offer/Ad Offer View";
            public const string AdBoosterOfferView = "ui/Ad Offer/Ad Booster Offer View";
            /// <summary>
            /// Ad Offer View, Ad Booster Offer View and Ad Offer Window View are three templates.
            /// The word put in between tells them apart, and none is a prefix of another.
            /// </summary>
            public const string AdOfferWindowView = "ui/Ad Offer/Ad Offer Window View";
            public const string RewardWatchButtonView = "ui/Ad Offer/Reward Watch Button View";
            public const string AdOfferRewardView = "ui/Ad Offer/Ad Offer Reward View";
            /// <summary>
            /// An address of its own in the Ad Offer folder, not one of the general cost buttons of
            /// Views. A change to those strings has no effect on it.
            /// </summary>
            public const string AdOfferCostButtonView = "ui/Ad Offer/Ad Offer Cost Button View";
        }

        /// <summary>
        /// Purchases has a nested class named Drops as well, with other addresses. Within Purchases
        /// the bare name means that one, and this one has to be written as Views.Drops.
        /// </summary>
        public static class Drops
        {
            /// <summary>
            /// The address says Hero Skin, while the name says just Hero.
            /// </summary>
            public const string HeroDropView = "ui/Drops/Hero Skin Drop View";
            public const string CurrencyDropView = "ui/Drops/Currency Drop View";
            public const string ExpDropView = "ui/Drops/Exp Drop View";
            public const string ItemDropView = "ui/Drops/Item Drop View";
            public const string UpgradeDropView = "ui/Drops/Upgrade Drop View";
            public const string CollectDropButtonView = "ui/Drops/Collect Drop Button View";
            public const string LaterButton = "ui/Drops/Later Button View";
            public const string SecondCollectButton = "ui/Drops/Second Collect Button View";
            public const string CardDropView = "ui/Drops/Card Drop View";
            public const string TimedCardDropView = "ui/Drops/Timed Card Drop View";
            /// <summary>
            /// One of three headers kept in this class. DailyDropHeaderView is a fourth for drops,
            /// but it is declared in Subscription together with its folder.
            /// </summary>
            public const string FirstCatchHeaderView = "ui/Drops/First Catch Header View";
            public const string QuestsHeaderView = "ui/Drops/Quests Header View";
            public const string WelcomeBackHeaderView = "ui/Drops/Welcome Back Header View";
        }

        public static class RateUs
        {
            /// <summary>
            /// GroupB is written here as one word, whereas the item addresses in Upgrades have
            /// Group B with a space. Copying the ending from one to the other gives a wrong
            /// address.
            /// </summary>
            public const string RateUsView = "ui/Rate/Rate Us View GroupB";
            public const string OpinionView = "ui/Rate/Opinion View";
        }

        public static class Subscription
        {
            /// <summary>
            /// Type is part of the address. Subscription Type View and Subscription View differ by
            /// that word alone, and both stand in this class.
            /// </summary>
            public const string SubscriptionTypeView = "ui/Subscription/Subscription Type View";
            public const string RestoredPurchasesView = "ui/Subscription/Restored Purchases View";
            public const string SubscriptionButtonView = "ui/Subscription/Subscription Button View";
            public const string SubscriptionView = "ui/Subscription/Subscription View";
            public const string DailyDropHeaderView = "ui/Subscription/Daily Drop Header View";
        }

        public static class Currencies
        {
            public const string CurrencyView = "ui/Currencies/Currency View";
            public const string CurrencyNarrowView = "ui/Currencies/Currency Narrow View";
            public const string CurrencySlimView = "ui/Currencies/Currency Slim View";
            public const string CurrencyRowView = "ui/Currencies/Currency Row View";
            /// <summary>
            /// Supply View is preceded by Currency in the address, though the name doesn't have it.
            /// The neighbours repeat the word in both.
            /// </summary>
            public const string SupplyView = "ui/Currencies/Currency Supply View";
            public const string CurrencyDrawerView = "ui/Currencies/Currency Drawer View";
            public const string CurrencyCompactView = "ui/Currencies/Currency Compact View";
            public const string CurrencyNamedView = "ui/Currencies/Currency Named View";
            /// <summary>
            /// The brackets belong to the address, with a space before them. The name gives the
            /// same word without brackets and before View, so the string can't be derived from it.
            /// </summary>
            public const string CurrencyCompactLeftView = "ui/Currencies/Currency Compact View (Left)";
            public const string CurrencyCompactVerticalView = "ui/Currencies/Currency Compact View (Vertical)";
            public const string CurrencyCompactRightBottomView = "ui/Currencies/Currency Compact View (Right Bottom)";
            /// <summary>
            /// Lies in the folder of Purchases and equals Purchases.Items.TempItemIap. The string
            /// is written twice, so both places must be changed when the template moves.
            /// </summary>
            public const string TempItemIap = "ui/Purchases/Items/Purchases Temp Iap Item";
        }

        /// <summary>
        /// Experience has templates in several groups: the compact one here, an icon in Icons, a
        /// drop in Drops, an effect in World and a view in MainMenu. Changing one doesn't touch the
        /// rest.
        /// </summary>
        public static class Exp
        {
            public const string ExpCompactView = "ui/Exp/Exp Compact View";
        }

        public static class Boosts
        {
            /// <summary>
            /// Artefacts, Cards and MailBox have item templates too, and Item alone doesn't say
            /// which is meant. The class name is what makes the choice clear to a reader.
            /// </summary>
            public const string Item = "ui/Boosts/Boost Item View";
            public const string Group = "ui/Boosts/Boost Group View";
        }

        public static class MainMenu
        {
            public const string Container = "ui/Main Menu/Main Menu Container View";
            /// <summary>
            /// The address is simply Main Menu View, and Old stands in the name alone. Container
            /// holds a different one, Main Menu Container View.
            /// </summary>
            public const string OldMainMenu = "ui/Main Menu/Main Menu View";
            public const string ShopButtonView = "ui/Main Menu/Main Menu Shop Button View";
            public const string CargoView = "ui/Main Menu/Main Menu Cargo View";
            /// <summary>
            /// Load, Feast, Rest and Buyer stand between Cargo and View, so each is a template with
            /// its own address beside CargoView, and none can be made by adding a suffix to it.
            /// </summary>
            public const string CargoLoadView = "ui/Main Menu/Main Menu Cargo Load View";
            public const string CargoFeastView = "ui/Main Menu/Main Menu Cargo Feast View";
            public const string CargoRestView = "ui/Main Menu/Main Menu Cargo Rest View";
            public const string CargoBuyerView = "ui/Main Menu/Main Menu Cargo Buyer View";
            public const string TemperatureNotifier = "ui/Main Menu/Main Menu Temperature Notifier View";
            public const string ExpView = "ui/Main Menu/Main Menu Exp View";
            public const string HpView = "ui/Main Menu/Main Menu HP View";
            /// <summary>
            /// Kept with its folder, which is Main Menu, as is the gameplay view below. Someone
            /// looking for the templates of the minigame has to search here as well as in the
            /// Minigame class.
            /// </summary>
            public const string MinigameHpView = "ui/Main Menu/Minigame HP View";
            public const string MinigameGameplayView = "ui/Main Menu/Minigame Gameplay View";
            public const string StatsButtonView = "ui/Main Menu/Main Menu Stats Button View";
            public const string SettingsButtonView = "ui/Main Menu/Main Menu Settings Button View";
            public const string UpgradesButtonView = "ui/Main Menu/Main Menu Upgrades Button View";
            public const string SecondaryCurrenciesView = "ui/Main Menu/Main Menu Secondary Currencies View";
            public const string MainMenuRightContainer = "ui/Main Menu/Main Menu Right Container View";
            public const string MainMenuLeftContainer = "ui/Main Menu/Main Menu Left Container View";
            public const string MainMenuTopLeftContainer = "ui/Main Menu/Main Menu Top Left Container View";
            public const string CardsButtonView = "ui/Main Menu/Main Menu Left Container View";
            /// <summary>
            /// The address begins with Skins and lacks the words Main Menu that the other buttons
            /// of this class repeat after the folder.
            /// </summary>
            public const string SkinsButton = "ui/Main Menu/Skins Button View";
            public const string MailBoxButton = "ui/Main Menu/Main Menu MailBox Button View";
            public const string LevelCostView = "ui/Main Menu/Main Menu Level Cost View";
            /// <summary>
            /// Ends in Boosters, without View.
            /// </summary>
            public const string TimedLimitedBoosters = "ui/Main Menu/Main Menu Timed Limited Boosters";
        }

        public static class Purchases
        {
            public const string StoreCategory = "ui/Purchases/Store Category View";
            public const string PurchaseNotEnoughView = "ui/Purchases/Purchase Not Enough View";
            /// <summary>
            /// Written as one word, like its left counterpart. The other addresses of this class
            /// have spaces.
            /// </summary>
            public const string NextPageButtonRightView = "ui/Purchases/NextPageButtonRightView";
            public const string NextPageButtonLeftView = "ui/Purchases/NextPageButtonLeftView";
            public const string GemsAbout = "ui/Purchases/Gems About View";
            public const string TopUpView = "ui/Purchases/Top Up View";
            /// <summary>
            /// Views.ScreenView ends in the same words but lies directly under "ui/". The folder
            /// alone tells ui/Purchases/Screen View from ui/Screen View.
            /// </summary>
            public const string Screen = "ui/Purchases/Screen View";
            public const string ScreenNoFooter = "ui/Purchases/Screen No Footer View";

            /// <summary>
            /// Hides Views.Drops within Purchases. From outside, its constants are reached as
            /// Views.Purchases.Drops.Currency, for example.
            /// </summary>
            public static class Drops
            {
                public const string Currency = "ui/Purchases/Drops/Currency View";
                public const string CurrencyWithExtra = "ui/Purchases/Drops/Currency With Extra View";
                public const string CrystalPack = "ui/Purchases/Drops/Crystal Pack View";
            }

            public static class Items
            {
                public const string Iap = "ui/Purchases/Items/Iap View";
                /// <summary>
                /// Ends in Item rather than View, as does TempItemIap below, while the rest of the
                /// class ends in View or Currency View. The digit is part of the address.
                /// </summary>
                public const string BundleIap = "ui/Purchases/Items/Purchases Bundle 3 Iap Item";
                public const string IapWithBonus = "ui/Purchases/Items/Iap With Bonus View";
                public const string IapTimedCard = "ui/Purchases/Items/Iap Timed Card View";
                public const string PowerUp = "ui/Purchases/Items/Power Up View";
                public const string PowerUpMaxed = "ui/Purchases/Items/Power Up Maxed View";
                /// <summary>
                /// Purchases.Drops.Currency has the same name and the same last words, Currency
                /// View. The folders Items and Drops tell them apart.
                /// </summary>
                public const string Currency = "ui/Purchases/Items/Currency View";
                public const string KeyIap = "ui/Purchases/Items/Key Iap View";
                public const string Gift = "ui/Purchases/Items/Gift View";
                public const string TempItemIap = "ui/Purchases/Items/Purchases Temp Iap Item";
            }

            public static class Tabs
            {
                public const string PurchasesStoreTab = "ui/Purchases/Purchases Store Tab View";
                public const string PurchasesStoreTabSelected = "ui/Purchases/Purchases Store Tab Selected View";
                /// <summary>
                /// Blocked in the name is Locked in the address, and it comes after View. Selected
                /// comes before View in the line above, so the two states aren't formed alike.
                /// </summary>
                public const string PurchasesStoreTabBlocked = "ui/Purchases/Purchases Store Tab View Locked";
            }
        }

        public static class Reactors
        {
            public const string ReactorItem = "ui/Reactors/Reactor Item View";
            public const string ReactorState = "ui/Reactors/Reactor State View";
            public const string ReactorStateMessage = "ui/Reactors/Reactor State Message View";
            /// <summary>
            /// Success stands before Message in the address and after it in the name. Reactor State
            /// Message View, two constants up, is a template of its own.
            /// </summary>
            public const string ReactorMessageSuccess = "ui/Reactors/Reactor Success Message View";
            public const string ReactorMessageFail = "ui/Reactors/Reactor Fail Message View";
        }

        /// <summary>
        /// The addresses are spread over several folders below ui/TimedEvents, among them
        /// UniversalEvent, HalloweenDay and MultiprogressEvents. The class doesn't tell the folder,
        /// so take it from the string.
        /// </summary>
        public static class TimedEvents
        {
            public const string LeaderboardCompactView = "ui/TimedEvents/Leaderboard Compact View";
            public const string CollectEventRewardButtonView = "ui/TimedEvents/Collect Event Reward Button View";
            public const string Info = "ui/TimedEvents/Event Info View";
            public const string MenuHeaderTab = "ui/TimedEvents/UniversalEvent/Event Day Header Tab View";
            /// <summary>
            /// The header tabs lie in two folders: this one and UpgradeHeaderTab in HalloweenDay,
            /// MenuHeaderTab in UniversalEvent. Moving one folder leaves a part of the tabs where
            /// it was.
            /// </summary>
            public const string LeaderboardHeaderTab = "ui/TimedEvents/HalloweenDay/Leaderboard Header Tab View";
            public const string UpgradeHeaderTab = "ui/TimedEvents/HalloweenDay/Header Tab View";
            public const string Menu = "ui/TimedEvents/UniversalEvent/Event Day Menu View";
            public const string Button = "ui/TimedEvents/UniversalEvent/Event Day Button View";
            public const string ProgressTabMenu = "ui/TimedEvents/UniversalEvent/Progression/Progress Tab Menu View";
            public const string RewardItem = "ui/TimedEvents/UniversalEvent/Progression/Reward Item View";
            public const string RewardItemSpecial = "ui/TimedEvents/UniversalEvent/Progression/Reward Item Special View";
            /// <summary>
            /// Lies directly in ui/TimedEvents, while ProgressTabMenu lies in the Progression
            /// folder of UniversalEvent. The items of the leaderboard are in UniversalEvent again.
            /// </summary>
            public const string LeaderboardTabMenu = "ui/TimedEvents/Event Leaderboard Tab View";
            public const string LeaderboardItem = "ui/TimedEvents/UniversalEvent/Leaderboard/Event Day Leaderboard Position Item View";
            /// <summary>
            /// The address of LeaderboardItem with Player added at the end. Both strings have to be
            /// changed when the item is renamed.
            /// </summary>
            public const string LeaderboardItemPlayer = "ui/TimedEvents/UniversalEvent/Leaderboard/Event Day Leaderboard Position Item View Player";
            /// <summary>
            /// Stages and rewards come in pairs, with Small or Big after View. The two sizes are
            /// separate addresses, so a change to one string leaves the other.
            /// </summary>
            public const string MultiprogressStageSmall = "ui/TimedEvents/MultiprogressEvents/Multiprogress Stage View Small";
            public const string MultiprogressStageBig = "ui/TimedEvents/MultiprogressEvents/Multiprogress Stage View Big";
            public const string MultiprogressRewardsBig = "ui/TimedEvents/MultiprogressEvents/Multiprogress Rewards View Big";
            public const string MultiprogressRewardsSmall = "ui/TimedEvents/MultiprogressEvents/Multiprogress Rewards View Small";
            public const string MultiprogressCurrencyReward = "ui/TimedEvents/MultiprogressEvents/Multiprogress Currency Reward";
            public const string MultiprogressUpgradeReward = "ui/TimedEvents/MultiprogressEvents/Multiprogress Upgrade Reward";
            public const string MultiprogressCurrencyView = "ui/TimedEvents/MultiprogressEvents/Multiprogress Currency View";
            public const string MultiprogressProgressView = "ui/TimedEvents/MultiprogressEvents/Multiprogress Progress View";
            public const string MultiprogressBuyPassView = "ui/TimedEvents/MultiprogressEvents/Multiprogress Buy Pass View";
            public const string MultiprogressPurchasePassPopupView = "ui/TimedEvents/MultiprogressEvents/Multiprogress Purchase Pass Popup View";
            public const string MeteorInfoScreenView = "ui/TimedEvents/MeteorShower/Meteor Info Screen View";
            /// <summary>
            /// TimedEvent is one word here, as it is in the folder. MultiprogressProgressView is
            /// another template in its own folder.
            /// </summary>
            public const string TimedEventProgressView = "ui/TimedEvents/TimedEvent Progress View";
        }

        /// <summary>
        /// The folder is Universal, without Widgets, and the addresses don't end in View.
        /// </summary>
        public static class UniversalWidgets
        {
            public const string UniversalCurrencyReward = "ui/Universal/Universal Currency Reward";
            public const string UniversalUpgradeReward = "ui/Universal/Universal Upgrade Reward";
            public const string UniversalPauseScreen = "ui/Universal/Universal Pause Screen";
        }

        public static class PiggyBank
        {
            /// <summary>
            /// The address ends in plain Button View, and only the folder says whose button it is.
            /// Shorten or move the path and it can no longer be told from others.
            /// </summary>
            public const string Button = "ui/PiggyBank/Buttons/Button View";
            public const string InfoPopup = "ui/PiggyBank/Popups/Info Popup View";
            public const string Popup = "ui/PiggyBank/Popups/Popup View";
        }

        public static class LevelUp
        {
            public const string Popup = "ui/LevelUp/LevelUp Popup View";
            public const string RewardPopup = "ui/LevelUp/LevelUp Reward Popup View";
            public const string PerkSelectionPopup = "ui/LevelUp/LevelUp Perk Selection Popup View";
            /// <summary>
            /// Level Up is two words in this template's name, while the popups above have LevelUp
            /// as one. The folder is LevelUp for the four of them.
            /// </summary>
            public const string PerkSlotView = "ui/LevelUp/Level Up Perk Slot View";
        }

        public static class ProgressUpgrades
        {
            public const string ProgressUpgradesMenuHeaderTab = "ui/ProgressUpgrades/Progress Upgrades Header Tab View";
            public const string CollectProgressUpgradeRewardButtonView = "ui/ProgressUpgrades/Collect Progress Upgrades Reward Button View";
            public const string ProgressUpgradesProgressTabMenu = "ui/ProgressUpgrades/Progress Upgrades Progress Tab Menu View";
            /// <summary>
            /// TimedEvents has constants named RewardItem and RewardItemSpecial too, and their
            /// templates even end in the same words. The folders differ, so the class has to be
            /// chosen with care.
            /// </summary>
            public const string RewardItem = "ui/ProgressUpgrades/Reward Item View";
            public const string RewardItemSpecial = "ui/ProgressUpgrades/Reward Item Special View";
        }

        public static class Cards
        {
            /// <summary>
            /// Lies in the Main Menu folder although it is declared with the cards. The other
            /// addresses of this class are in ui/Cards.
            /// </summary>
            public const string CardsMenuButton = "ui/Main Menu/Main Menu Cards Button View";
            public const string CardItem = "ui/Cards/Card Item View";
            public const string CardItemMenu = "ui/Cards/Card Item Menu View";
            public const string CardBoostItem = "ui/Cards/Card Boost Item View";
            public const string RaiseCards = "ui/Cards/Raise Cards View";
            public const string CardCostEntitledButton = "ui/Cards/Card Cost Entitled Button View";
            public const string UseCardButton = "ui/Cards/Use Card Button View";
            public const string NextCardButton = "ui/Cards/Next Card Button View";
        }

        public static class TimedChests
        {
            public const string ChestButton = "ui/TimedChests/Chest Button View";
        }

        public static class MailBox
        {
            public const string Item = "ui/MailBox/MailBox Item View";
            public const string Message = "ui/MailBox/MailBox Message View";
            public const string Present = "ui/MailBox/MailBox Present View";
            public const string Empty = "ui/MailBox/MailBox Empty View";
            public const string Claim = "ui/MailBox/MailBox Claim View";
            /// <summary>
            /// The name of this template does without the word MailBox, as does that of Paper. The
            /// other addresses here repeat it after the folder.
            /// </summary>
            public const string NextFeast = "ui/MailBox/Next Feast View";

            /// <summary>
            /// The base for PaperOf, which joins it and the style with one space: PaperOf("Blue")
            /// gives "ui/MailBox/Paper View Blue". The space is added in any case, so a null or
            /// empty style gives this text with a space at its end, which is not equal to this
            /// constant. A new style needs a template under the address built in this way.
            /// </summary>
            public const string Paper = "ui/MailBox/Paper View";

            /// <summary>Each who writes has a paper of his own.</summary>
            public static string PaperOf(string style) => string.Join(' ', Paper, style);
        }

        /// <summary>
        /// The folder has a space, Contextual Offer, while those of RollingOffer and DiscoOffer
        /// have none. Folder names follow no common spelling.
        /// </summary>
        public static class ContextualOffer
        {
            public const string ButtonView = "ui/Contextual Offer/Contextual Offer Button View";
            public const string Popup = "ui/Contextual Offer/Contextual Offer Popup View";
        }

        public static class RVBinge
        {
            /// <summary>
            /// Repeats RVBinge after the folder and ends without View. PiggyBank has the same
            /// folders, Buttons and Popups, but leaves its name out of the last part.
            /// </summary>
            public const string Button = "ui/RVBinge/Buttons/RVBinge Button";
            public const string Popup = "ui/RVBinge/Popups/RVBinge Popup";
        }

        public static class RollingOffers
        {
            /// <summary>
            /// Chain and ItemView differ by one letter in their addresses, Rolling Offer Items
            /// against Rolling Offer Item. The folder is in the singular, the class in the plural.
            /// </summary>
            public const string Chain = "ui/RollingOffer/Rolling Offer Items";
            public const string ItemView = "ui/RollingOffer/Rolling Offer Item";
            public const string CurrencyRewardView = "ui/RollingOffer/Rolling Offer Currency Reward";
        }

        public static class ChainExchangers
        {
            public const string ChainExchangerView = "ui/ChainExchangers/Chain Exchanger View";
            public const string ChainExchangerItemView = "ui/ChainExchangers/Chain Exchanger Item View";
            public const string ChainExchangerItemViewSpecial = "ui/ChainExchangers/Chain Exchanger Item View Special ";
            public const string ChainExchangerTradeButtonView = "ui/ChainExchangers/Chain Exchanger Trade Button View";
            public const string ChainExchangerResetButtonView = "ui/ChainExchangers/Chain Exchanger Reset Button View";
            /// <summary>
            /// The words Cost and Reward tell this template from ChainExchangerRewardItemView and
            /// from the plain item. All of them lie in one folder.
            /// </summary>
            public const string ChainExchangerCostItemView = "ui/ChainExchangers/Chain Exchanger Cost Item View";
            public const string ChainExchangerCostItemViewSpecial = "ui/ChainExchangers/Chain Exchanger Cost Item View Special";
            public const string ChainExchangerRewardItemView = "ui/ChainExchangers/Chain Exchanger Reward Item View";
        }

        public static class Minigame
        {
            /// <summary>
            /// The hyphen and the small letter after it belong to the address, as does the small h
            /// of Way home. Neither of the two ends in View.
            /// </summary>
            public const string TakeOff = "ui/Minigame/Take-off";
            public const string WayHome = "ui/Minigame/Way home";
            public const string MinigameNewPlanetUnlockedPopupView = "ui/Minigame/Minigame New Planet Unlocked Popup View";
            public const string MinigameQuitPopupView = "ui/Minigame/Minigame Quit Popup View";
            /// <summary>
            /// SupplyDrop is one word in the address, while the words around it are set apart.
            /// </summary>
            public const string MinigameSupplyDropPopupView = "ui/Minigame/Minigame SupplyDrop Popup View";
            public const string MinigameDeathPopupView = "ui/Minigame/Minigame Death Popup View";
            public const string MinigameVictoryPopupView = "ui/Minigame/Minigame Victory Popup View";
            public const string MinigameChooseUpgradePopupView = "ui/Minigame/Minigame Choose Upgrade Popup View";
            public const string MinigameCargoView = "ui/Minigame/Minigame Cargo View";
            public const string MinigamePlanetView = "ui/Minigame/Minigame Planet View";
            /// <summary>
            /// Default stands in the name alone, and the address turns the words round to Event
            /// Ended. It also says Popup, which the name doesn't.
            /// </summary>
            public const string MinigameDefaultEndedEventView = "ui/Minigame/Minigame Event Ended Popup View";
            public const string MinigameGalaxyConqueredPopupView = "ui/Minigame/Minigame Galaxy Conquered Popup View";
            public const string MinigameGalaxySkirmoraSelectionScreenView = "ui/Minigame/Minigame Galaxy Skirmora Selection Screen View";
            public const string MinigamePlanetSelectionPopup = "ui/Minigame/Minigame Planet Selection Popup";
            public const string MinigameMilestone = "ui/Minigame/Minigame Milestone";
            public const string MinigamePlanetRow = "ui/Minigame/Minigame Planet Row";
            public const string MinigameTutorialPopupView = "ui/Minigame/Minigame Tutorial Popup View";
            /// <summary>
            /// Lies in ui/TimedEvents/Minigame, not in ui/Minigame like the others of this class.
            /// Moving the folder of the class leaves it behind.
            /// </summary>
            public const string MinigameTicketCount = "ui/TimedEvents/Minigame/Minigame Ticket Count View";
        }

        public static class DailyMissions
        {
            public const string PopupView = "ui/DailyMissions/Daily Missions Popup View";
            public const string ContainerView = "ui/DailyMissions/Daily Missions Container View";
            public const string NavButtonView = "ui/DailyMissions/Daily Missions Nav Button View";
            public const string TaskItemView = "ui/DailyMissions/Daily Missions Task Item View";
            /// <summary>
            /// The address ends in Button View, though the name has no Button.
            /// </summary>
            public const string ChooseDayView = "ui/DailyMissions/Daily Missions Choose Day Button View";
            public const string MilestoneView = "ui/DailyMissions/Daily Missions Milestone View";
            public const string EndPopupView = "ui/DailyMissions/Daily Missions End Popup View";
        }

        public static class DiscoOffer
        {
            /// <summary>
            /// InfoPopup is also a constant of PiggyBank, Ascend and CookieFactory, each with its
            /// own address. The enclosing class decides which popup is shown.
            /// </summary>
            public const string InfoPopup = "ui/DiscoOffer/DiscoOffer Info Popup View";
        }

        public static class Ascend
        {
            public const string PopupView = "ui/Ascend/Ascend Popup View";
            public const string TaskItemView = "ui/Ascend/Ascend Task Item View";
            public const string RankUpPopup = "ui/Ascend/Ascend Rank Up Popup View";
            /// <summary>
            /// Currency stands in the address but not in the name. TimedEvents, RollingOffers and
            /// UniversalWidgets have currency rewards of their own.
            /// </summary>
            public const string AscendReward = "ui/Ascend/Ascend Currency Reward View";
            public const string InfoPopup = "ui/Ascend/Ascend Info Popup View";
            public const string AscendUnlocked = "ui/Ascend/Ascend Unlocked Popup View";
        }

        public static class CookieFactory
        {
            public const string InfoPopup = "ui/CookieFactory/CookieFactory Info Popup View";
        }

        public static class FeatureIntroduction
        {
            /// <summary>
            /// Lies directly under "ui/" without a folder for the class, and Window isn't part of
            /// the address.
            /// </summary>
            public const string Window = "ui/Feature Introduction View";
        }

        public static class Toast
        {
            /// <summary>
            /// Quests.QuestReworkToastView is a toast with another address. A change to this string
            /// doesn't affect it.
            /// </summary>
            public const string PopupView = "ui/Toast/Toast Popup View";
        }
    }
}
