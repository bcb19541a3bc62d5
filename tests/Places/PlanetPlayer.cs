using System.Globalization;
using System.Numerics;

namespace Grellix.Tests;

/// <summary>Plays runs on planets: steers by keys, and taps on the pages that open.</summary>
public sealed class PlanetPlayer
{
    const double Step = 1 / 30d;
    const int FramesPerLook = 3, FramesPerTap = 15, FramesPerLateLook = 30, FramesPerSlowLook = 60, FramesOfSteps = 15;
    const float Edge = 38, SideSeconds = 1;

    /// <summary>A clumsy one sees a blow coming only after so long. In its gap he is safe so far from its middle.</summary>
    const float SecondsToNotice = 0.5f, SecondsToNoticeLate = 0.7f, InGap = 12;

    /// <summary>A clumsy one stands on in a crowd until he has read that he has to walk.</summary>
    const double SecondsToRead = 3;

    /// <summary>What a careful player chooses first.</summary>
    static readonly HeroParameter[] wishes =
        [HeroParameter.CatchingSpeed, HeroParameter.RodsCount, HeroParameter.RodsGroup, HeroParameter.UnitDamageResist, HeroParameter.HealthRegen, HeroParameter.CatchingRadius, HeroParameter.MoveSpeed, HeroParameter.UnitSlowdownPercent];

    /// <summary>What a timid one chooses first.</summary>
    static readonly HeroParameter[] fears = [HeroParameter.HealthRegen, HeroParameter.UnitDamageResist, .. wishes];

    readonly WholeGame game;
    readonly GameData data;
    readonly MinigamesModel minigames;
    readonly MinigameEventsModel skies;
    readonly HeroesModel heroes;
    readonly CurrenciesModel currencies;
    readonly NavigatorState navigator;
    readonly Filter units, shots;
    readonly List<KeyCode> held = [];
    double aloneAt;

    public PlanetPlayer(WholeGame game)
    {
        this.game = game;
        data = game.Data;
        ProgramPanels.AnswerInAdvance = static panel => panel.Seconds > 0 ? PanelAnswer.TimeIsUp : PanelAnswer.Yes; // scenes are watched to their end
        (minigames, skies, heroes, currencies) = (game.Get<MinigamesModel>(), game.Get<MinigameEventsModel>(), game.Get<HeroesModel>(), game.Get<CurrenciesModel>());
        navigator = game.App.FlowContext.RootNavigator;
        units = World.Default.Filter.With<UnitComponent>().With<PositionComponent>().Build();
        shots = World.Default.Filter.With<ProjectileComponent>().With<PositionComponent>().Build();
    }

    /// <summary>"careful", "usual", "careless": walks to whoever is nearest, and away from nobody, "clumsy": keeps away from jaws, sees late where a giant will strike, takes the first card, and gives up at each fall, "slow": the same, but looks only every two seconds, and takes some steps then, "late": the same, but walks on, and looks once a second, "blind": runs a fixed square and takes any card, "strolling": walks round and aims at nothing, "shuffling": takes a few steps to and fro now and then, "idle", "strong and idle": stands still, but takes all that films bring, or "hardy and strolling": takes all that, too, and what heals and protects first.</summary>
    public string Skill { get; init; } = "usual";

    bool IsIdle => Skill.EndsWith("idle");

    bool IsSlow => Skill == "slow";

    bool IsLate => Skill == "late";

    bool IsClumsy => Skill == "clumsy" || IsSlow || IsLate;

    bool IsHardy => Skill.StartsWith("hardy");

    bool IsStrong => Skill.StartsWith("strong") || IsHardy;

    /// <summary>A game in which the Near Sky is open.</summary>
    public static Beginning Beginning(string sky = "Event_Sky_1", int won = 0) => new Beginning().BehindEastGate().After("Quest_Rocket_1_1").After("Quest_Rocket_1").Owning(10, CurrencyKeys.MinigameTicket).With(data =>
    {
        data.HasSeenMinigameTutorial.Value = true;
        data.LastLoginDate.Value = new GameTime(WholeGame.Noon); // or a sky that is won would be over
        var timedEvent = data.TimedEvents.Lookup.GetOrCreate(sky, out _);
        timedEvent.IsActive.Value = timedEvent.DidShowIntroductoryScreen.Value = true;
        timedEvent.StartDate.Value = timedEvent.LastStartedDate.Value = new GameTime(WholeGame.Noon);
        data.MinigameEventsData.Lookup.GetOrCreate(sky, out _).PlanetsFinished.Value = won;
    });

    /// <summary>Pays and flies.</summary>
    /// <returns>Whether he is there.</returns>
    public bool Fly(int planetIndex)
    {
        if (!skies.TryFindActive(out var sky)) return false;
        World.Default.InitiateFlow(new FlyToPlanetFlow(sky, planetIndex), checkSingle: false).Forget();
        return TurnUntil(() => data.IsPlayingGalaxySkirmora && (navigator.Count == 1 || navigator.Top.Name == "minigame_choose_upgrade_popup")); // who knows the planet is asked at once
    }

    public static bool TurnUntil(Func<bool> condition, double seconds = 10)
    {
        for (var end = Clock.RealTime + seconds; !condition(); Frame.Turn(1 / 60d))
            if (Clock.RealTime > end) return false;
        return true;
    }

    /// <summary>Taps as soon as the element is there.</summary>
    public static bool TapWhenThere(string element, double seconds = 10)
    {
        if (!TurnUntil(() => ScreenLayers.Find(element) is not null, seconds)) return false;
        for (var i = 0; i < 75; i++) Frame.Turn(1 / 60d); // no press counts before
        Tap(element);
        return true;
    }

    /// <summary>Stands there for so long, whoever bites him, and takes an upgrade at each level.</summary>
    public void Stand(double seconds)
    {
        for (var frame = 1; frame * Step < seconds || navigator.Count > 1 || TimeScale.Value < 1; frame++)
        {
            minigames.CurrentModel!.HealHero();
            if (frame % FramesPerTap == 0) Tap("Option 1");
            Frame.Turn(Step);
            if (frame * Step > seconds + 60) throw new InvalidOperationException($"He can't go on from '{navigator.Top.Name}'");
        }
    }

    /// <summary>Plays the same planet several times, in one game: its start takes longer than a run.</summary>
    public IEnumerable<string> PlayAgainAndAgain(int planetIndex, IEnumerable<int> seeds)
    {
        foreach (var seed in seeds)
        {
            Chance.Seed(seed);
            yield return Play(planetIndex);
            BeginAfresh(planetIndex);
        }
    }

    /// <summary>Pays, flies and plays to the end.</summary>
    /// <param name="planetIndex">From 0.</param>
    /// <param name="mostSeconds">Then he gives up.</param>
    /// <param name="grown">He has chosen these, and meets the giant at once.</param>
    /// <returns>How it went, in a line.</returns>
    public string Play(int planetIndex, double mostSeconds = 600, params HeroParameter[] grown)
    {
        if (!Fly(planetIndex) || !skies.TryFindActive(out var sky)) return $"not there, but on {navigator.Top.Name}";
        var planet = minigames.CurrentModel!;
        foreach (var parameter in grown) planet.ExecuteUpgradeOperation(parameter);
        while (grown.Length > 0 && !planet.IsFinalBossFight) World.Default.Execute(new HandleMinigameStateCommand(MinigameState.IncreaseWaveIndex));
        var (notes, falls, least, last, time, lastLevel, page) = (new List<string>(), 0, 1.0, 1.0, 0.0, 0, "");
        for (var frame = 0; data.IsPlayingGalaxySkirmora && frame < mostSeconds / Step; frame++)
        {
            time = Math.Max(time, planet.TotalPlaytime);
            if (planet.LevelIndex > lastLevel) notes.Add(string.Create(CultureInfo.InvariantCulture, $"{time:0} ({last:0.0})"));
            lastLevel = planet.LevelIndex;
            if (!planet.IsFinished) last = (heroes.MinigamePlayer.CurrentHealth / heroes.MinigamePlayer.Health).ToDoubleUnsafe();
            least = Math.Min(least, last);
            if (navigator.Count > 1)
            {
                Hold();
                if (navigator.Top.Name != page) notes.Add($"[{page = navigator.Top.Name}]");
                if (frame % FramesPerTap == 0) Answer(planet, notes, ref falls);
            }
            else
            {
                page = "";
                if (frame % (IsSlow ? FramesPerSlowLook : IsLate ? FramesPerLateLook : FramesPerLook) == 0) Hold(ChooseKeys());
                else if (IsSlow && frame % FramesPerSlowLook == FramesOfSteps) Hold();
            }

            Frame.Turn(Step);
        }

        Hold();
        return string.Create(CultureInfo.InvariantCulture,
            $"{(sky.PlanetsFinished > planetIndex ? "WON" : data.IsPlayingGalaxySkirmora ? "no end" : "lost")} {time:0} s, falls {falls}, least health {least:0.00}, at the end {last:0.00}, page {navigator.Top.Name}: {string.Join(" ", notes)}");
    }

    /// <summary>Flies there again and again, without any film, until he has won.</summary>
    /// <returns>How each flight went.</returns>
    public List<string> PlayUntilWon(int planetIndex, int mostFlights)
    {
        var flights = new List<string>();
        do
        {
            flights.Add(Play(planetIndex));
            GoHome();
        } while (flights.Count < mostFlights && !flights[^1].StartsWith("WON"));
        return flights;
    }

    /// <summary>At home, without any page.</summary>
    void GoHome()
    {
        if (data.IsPlayingGalaxySkirmora && navigator.Count == 1) World.Default.InitiateFlow(new FlyHomeFlow(EmptyCargo: true), checkSingle: false).Forget(); // there was no end
        for (var frame = 1; data.IsPlayingGalaxySkirmora || navigator.Count > 1 || frame < 3 * FramesPerTap; frame++)
        {
            if (frame % FramesPerTap == 0 && navigator.Count > 1) Tap(ScreenLayers.Find("Give up") is not null ? "Give up" : ScreenLayers.Find("Go on") is not null ? "Go on" : "×");
            Frame.Turn(Step);
            if (frame * Step > 60) throw new InvalidOperationException($"He doesn't come home from '{navigator.Top.Name}'");
        }
    }

    /// <summary>At home, and as if this planet had not been won.</summary>
    void BeginAfresh(int planetIndex)
    {
        GoHome();
        Preferences.Set("scenes_watched", 0); // or the tenth would be the last
        using var change = game.App.UserDataService.Root.BeginTransactionScope();
        if (skies.TryFindActive(out var sky)) sky.Data.PlanetsFinished.Value = planetIndex;
        foreach (var planet in minigames.Values) planet.Data.RanCount.Value = 0; // each run is a first one
        data.Currencies.Lookup[CurrencyKeys.MinigameTicket].AddAmount(10);
    }

    void Answer(MinigameModel planet, List<string> notes, ref int falls)
    {
        switch (navigator.Top.Name)
        {
            case "minigame_choose_upgrade_popup" when ScreenLayers.Find("All for free") is not null:
                Tap("All for free");
                break;
            case "minigame_choose_upgrade_popup" when IsStrong && ScreenLayers.Find("All") is not null:
                Tap("All");
                break;
            case "minigame_choose_upgrade_popup" when IsHardy && currencies.Get(CurrencyKeys.MinigameReviveToken).Amount >= 1:
                Tap("All for Tokens");
                break;
            case "minigame_choose_upgrade_popup" when ScreenLayers.Find("Decline") is not null: // the strong start costs a scene
                Tap("Decline");
                break;
            case "minigame_choose_upgrade_popup":
                var options = planet.RandomUpgradeParameters ?? [];
                Tap($"Option {(Skill == "blind" ? Chance.Whole(0, options.Length) : Skill == "careful" || IsStrong ? Array.IndexOf(options, options.MinBy(option => IsHardy ? Array.IndexOf(fears, option) : Array.IndexOf(wishes, option) + planet.GetUpgradeLevel(option))) : 0) + 1}");
                break;
            case "minigame_supply_drop_popup":
                Tap(heroes.MinigamePlayer.IsHurt ? "Heal" : "Heart");
                break;
            case "minigame_death_popup":
                if (falls == planet.DeathCount && World.Default.System<HeroDamageSystem>().WorstOnPlanet is var worst) notes.Add($"{worst.Who?.Key} {worst.How}{(planet.IsCrowded ? " in a crowd" : "")}");
                falls = planet.DeathCount + 1;
                Tap(planet.DeathCount < planet.MaximumDeaths && Skill != "idle" && !IsClumsy ? "Go on" : "Give up"); // they watch no scene
                break;
            default:
                Tap("Go on");
                break;
        }
    }

    static void Tap(string element)
    {
        if (ScreenLayers.Find(element) is not { } button) return;
        var place = new Vector2(button.MidX, button.MidY);
        Input.PointerDown(0, place);
        Frame.Turn(1 / 60d);
        Input.PointerUp(0, place);
        Frame.Turn(1 / 60d);
    }

    void Hold(params ReadOnlySpan<KeyCode> keys)
    {
        foreach (var key in held) Input.KeyUp(key);
        held.Clear();
        held.AddRange(keys);
        foreach (var key in held) Input.KeyDown(key);
    }

    /// <summary>Out of what a giant strikes, or into what he leaves.</summary>
    public static Vector3 WayOut(in BlowComponent blow, Vector3 from)
    {
        if (blow.IsQuake) return blow.place + blow.gap * InGap - from;
        var way = Vector3.Normalize(from - blow.place + new Vector3(0.01f, 0, 0));
        if (blow.between == default) return way;
        var side = new Vector3(-blow.between.Z, 0, blow.between.X);
        return MathF.Abs(Vector3.Dot(way, side)) > MathF.Abs(Vector3.Dot(way, blow.between)) ? side * MathF.Sign(Vector3.Dot(way, side)) : blow.between * (Vector3.Dot(way, blow.between) < 0 ? -1 : 1);
    }

    KeyCode[] ChooseKeys()
    {
        if (IsIdle) return [];
        if (Skill == "blind") return Keys(((int)(Clock.Time / SideSeconds) % 4) switch { 0 => Vector3.UnitX, 1 => Vector3.UnitZ, 2 => -Vector3.UnitX, _ => -Vector3.UnitZ });
        if (Skill == "shuffling") return Clock.Time % 3 < 0.5 ? Keys(Clock.Time % 6 < 3 ? Vector3.UnitX : -Vector3.UnitX) : [];
        var hero = heroes.MinigamePlayer;
        var from = hero.Position with { Y = 0 };
        var middle = Scenes.FindTagged(minigames.CurrentModel!.Def.worldsContainerTag)!.Find(minigames.CurrentModel.Def.worldName)!.Transform.Position;
        if (Skill.EndsWith("strolling")) return Keys(new Vector3(-(from - middle).Z, 0, (from - middle).X) + (from - middle).Length() switch { < 15 => Vector3.UnitX * 20, > 30 => middle - from, _ => default });
        var reach = hero.CatchingRadius.ToFloatUnsafe();
        var share = (hero.CurrentHealth / hero.Health).ToDoubleUnsafe();
        var (way, giant, flee) = (Vector3.Zero, Vector3.Zero, Vector3.Zero);
        var (nearest, holding) = (float.MaxValue, 0);
        foreach (var entity in units)
        {
            var unit = entity.Get<UnitComponent>();
            if (!unit.isMinigame) continue;
            var to = (entity.Get<PositionComponent>().position - from) with { Y = 0 };
            var distance = to.Length();
            if (unit.targetedRods.Count > 0) holding++;
            if (unit.isMinigameBoss) giant = to;
            if ((Skill == "careful" || IsClumsy) && entity.TryGet<BlowComponent>(out var blow) && !blow.hasLanded && blow.seconds > (IsLate ? SecondsToNoticeLate : IsClumsy ? SecondsToNotice : 0) && Vector3.Distance(blow.place, from) < blow.radius + 2)
                flee += WayOut(blow, from) * 5;
            var isAttacker = unit.model.BehaviourType == UnitBehaviourType.attacker;
            if (distance < nearest && !(isAttacker && Skill != "careless" && distance < reach * 0.7f)) (nearest, way) = (distance, to);
            if (!isAttacker || !entity.Has<UnitInDangerMarker>() || !(Skill == "careful" || IsClumsy || Skill == "usual" && share < 0.6)) continue;
            var near = unit.model.AttackType == UnitAttackType.melee ? MathF.Min(unit.model.MeleeDistance + 4, reach * 0.85f) : 5;
            if (distance < near) flee -= Vector3.Normalize(to + new Vector3(0.01f, 0, 0)) * (near - distance);
        }

        if (Skill != "careless" && giant != Vector3.Zero && giant.Length() > reach * 0.9f && (share > 0.4 || Skill == "careful")) way = giant;
        else if (nearest < reach * 0.6f || Skill != "careless" && holding >= hero.RodsCount.ToFloatUnsafe()) way = Vector3.Zero; // there is enough within reach
        if (Skill == "careful" || Skill == "usual" && share < 0.6)
            foreach (var shot in shots)
            {
                var to = (shot.Get<PositionComponent>().position - from) with { Y = 0 };
                if (to.Length() < 10) flee += new Vector3(to.Z, 0, -to.X);
            }

        if (Skill == "careless" && Clock.Time % 8 < 1.2) way = Vector3.Transform(Vector3.UnitX * 10, Quaternion.CreateFromAxisAngle(Vector3.UnitY, (int)(Clock.Time / 8) * 2.4f)); // nobody stands for long
        var out_ = from - middle;
        if (!minigames.CurrentModel.IsCrowded) aloneAt = Clock.Time;
        if (IsClumsy && !IsSlow && Clock.Time > aloneAt + SecondsToRead && way == Vector3.Zero) way = new Vector3(-out_.Z, 0, out_.X + 1); // a line has told him why
        if (flee.Length() > 0.5f) way = flee;
        if (out_.Length() > Edge && Vector3.Dot(way, out_) > 0) way = new Vector3(-out_.Z, 0, out_.X) - out_ * 0.5f; // along the edge
        return Keys(way);
    }

    static KeyCode[] Keys(Vector3 way)
    {
        if (way.Length() < 1) return [];
        way = Vector3.Normalize(way);
        var keys = new List<KeyCode>();
        if (way.X > 0.38f) keys.Add(KeyCode.D);
        if (way.X < -0.38f) keys.Add(KeyCode.A);
        if (way.Z > 0.38f) keys.Add(KeyCode.W);
        if (way.Z < -0.38f) keys.Add(KeyCode.S);
        return [.. keys];
    }
}
