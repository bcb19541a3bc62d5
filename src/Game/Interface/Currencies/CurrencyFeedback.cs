using System.Numerics;
using System.Runtime.InteropServices;
using Grellix.Engine.Templates;
using SkiaSharp;

namespace Grellix.Game;

/// <summary>
/// Lets icons fly from one point of the screen to another, above all pages. Batches with the same done key belong together:
/// only when the last of them has landed they are done.
/// </summary>
public sealed class CurrencyFeedbackUI : ScreenLayer
{
    const int LayerOrder = 500, MostInBatch = 40;
    const float IconSize = 84, SecondsBetweenIcons = 0.02f, DurationJitter = 0.12f, LeastSeconds = 0.05f;
    const float SecondsOfNote = 2, SecondsToLeave = 0.25f, NoteWidth = 232, NoteHeight = 92, NoteIcon = 64, NoteInset = 16, NoteGap = 8;

    /// <summary>Above the highest page, where it covers a counter whole. That of Coins and the cross of a page that fills the screen stay free.</summary>
    const float NoteTop = 22, RoomAtRight = 244;

    /// <summary>Below the counters of a page that has its own up there.</summary>
    const float NoteBelowCounters = 126;

    /// <summary>What a page's counter is about: so long one reads it, how wide it is, and how far below the counter it stands.</summary>
    const double SecondsOfWords = 6;
    const float WordsWidth = 820, WordsInset = 30, WordsBelow = 56, WordsCorner = 40, WordsEdge = 6;

    const float ScatterShare = 0.3f, ScatterRadius = 150, MostTurn = 20, WiggleWidth = 6;

    static readonly Curve size = Curves.Through(new(0, 0.7f, 0, 6), new(0.15f, 1.15f), new(0.35f, 1), new(1, 1));
    static readonly Curve opacity = Curves.Through(new(0, 0), new(0.1f, 1), new(0.9f, 1), new(1, 0));

    static readonly TextLook note = new() { Size = 42 };
    static readonly Color pill = new(0.13f, 0.15f, 0.32f);

    static readonly TextLook words = new() { Size = 36, Color = InterfaceColors.Panel, Outline = default, Wraps = true, HasMarkup = true };

    readonly Dictionary<string, Batch> newest = new(StringComparer.OrdinalIgnoreCase);
    readonly List<Flyer> flyers = [];
    readonly List<(float Right, string Picture, BigDouble Amount, double Until)> notes = [];
    LifetimeController? shown;
    (string Text, float Top, double Start)? told;
    SKRect toldAt;

    [field: ThreadStatic]
    public static CurrencyFeedbackUI Instance => field ??= new CurrencyFeedbackUI();

    public override bool HasChanged => flyers.Count > 0 || notes.Count > 0 || told is not null;

    /// <summary>Flies from the middle of one element to that of another.</summary>
    /// <param name="from">None: from the middle of the screen.</param>
    /// <param name="to">Where the icons land.</param>
    /// <param name="duration">Seconds of each flight.</param>
    /// <param name="quantity">How many icons, up to a handful.</param>
    /// <param name="currencyKey">The picture.</param>
    /// <param name="onDone">Called when the last icon has landed, or at once if there is none.</param>
    /// <param name="overwriteAction">Forget the callback of an earlier batch that still flies. Otherwise both are called.</param>
    /// <param name="doneKey">What the batch belongs to. Nothing: its currency.</param>
    public static void ShowBetween(
        Element? from, Element to, float duration, int quantity, string currencyKey, Action? onDone = null, bool overwriteAction = false, string? doneKey = null) =>
        ShowAt(from is null ? null : MiddleOf(from), MiddleOf(to), duration, quantity, currencyKey, onDone, overwriteAction, doneKey);

    /// <summary>The same between two points of the canvas.</summary>
    public static void ShowAt(
        Vector2? from, Vector2 to, float duration, int quantity, string currencyKey, Action? onDone = null, bool overwriteAction = false, string? doneKey = null) =>
        Instance.Show(from, () => to, duration, quantity, currencyKey, onDone, overwriteAction, doneKey);

    /// <summary>The same to a counter that may move meanwhile.</summary>
    public static void ShowAt(Vector2 from, Func<Vector2> to, float duration, int quantity, string currencyKey, Action onDone) =>
        Instance.Show(from, to, duration, quantity, currencyKey, onDone, overwriteAction: false, doneKey: null);

    /// <summary>Says for a moment how much has landed at a counter that a page covers. More of the same is added to it, and others stand beside it.</summary>
    public static void Say(string currencyKey, BigDouble amount)
    {
        var (notes, until) = (Instance.notes, Clock.UnscaledTime + SecondsOfNote);
        if (notes.FindIndex(note => note.Picture == currencyKey) is var same and >= 0) notes[same] = (notes[same].Right, currencyKey, notes[same].Amount + amount, until);
        else
        {
            var right = RoomAtRight;
            while (notes.Exists(note => note.Right == right)) right += NoteWidth + NoteGap;
            notes.Add((right, currencyKey, amount, until));
        }

        Instance.Appear();
    }

    /// <summary>Says below a counter of an open page what it counts: news wait until that is closed. The next press ends it, and means what lies there.</summary>
    public static void Tell(string currencyKey, string text)
    {
        var counter = CurrencyView.Counters.TryGet(currencyKey, out var place) ? ScreenLayers.Size.Y / 2 - place.Y * Placing.UnitsPerWorld : ScreenLayers.Size.Y / 2;
        (Instance.told, Instance.toldAt) = ((text, counter + WordsBelow, Clock.UnscaledTime), default);
        Instance.Appear();
    }

    public override SKRect? Find(string text) => told?.Text == text ? toldAt : null;

    static bool HasCountersAbove => CurrencyView.Counters.All.Any(static place => ScreenLayers.Size.Y / 2 - place.Y * Placing.UnitsPerWorld < NoteTop + NoteHeight);

    public override void Paint(Painter painter)
    {
        var top = notes.Count > 0 && HasCountersAbove ? NoteBelowCounters : NoteTop;
        foreach (var (right, picture, amount, until) in notes)
        {
            var seen = (float)Math.Clamp((until - Clock.UnscaledTime) / SecondsToLeave, 0, 1);
            var box = SKRect.Create(ScreenLayers.Size.X - right - NoteWidth, seen * (top + NoteHeight) - NoteHeight, NoteWidth, NoteHeight); // half transparent its number would be read with that of the counter
            painter.Box(box, pill, NoteHeight / 2);
            painter.Picture(picture, SKRect.Create(box.Left + NoteInset, box.MidY - NoteIcon / 2, NoteIcon, NoteIcon));
            painter.Text($"+{BigString.ToString(amount)}", SKRect.Create(box.Left + NoteInset + NoteIcon, box.Top, box.Width - 2 * NoteInset - NoteIcon, NoteHeight), note);
        }

        if (told is var (text, below, _)) PaintWords(painter, text, below);
        var line = QuestReworkToastView.Place;
        using var behind = line is var (place, corner) ? painter.Behind(place, corner) : default; // the next goal stands there already
        foreach (ref readonly var flyer in CollectionsMarshal.AsSpan(flyers)) flyer.Paint(painter);
    }

    void PaintWords(Painter painter, string text, float top)
    {
        var room = new Vector2(WordsWidth - 2 * WordsInset, ScreenLayers.Size.Y);
        var block = painter.BlockOf(text, words, room);
        block.Fit(room);
        toldAt = SKRect.Create((ScreenLayers.Size.X - WordsWidth) / 2, top, WordsWidth, block.Size.Y + 2 * WordsInset);
        painter.Box(toldAt, InterfaceColors.Sign, WordsCorner);
        painter.Frame(toldAt, InterfaceColors.SignEdge, WordsEdge, WordsCorner);
        painter.Text(text, SKRect.Create(toldAt.Left + WordsInset, toldAt.MidY - room.Y / 2, room.X, room.Y), words);
    }

    void Show(Vector2? from, Func<Vector2> to, float duration, int quantity, string currencyKey, Action? onDone, bool overwriteAction, string? doneKey)
    {
        if (quantity < 1)
        {
            onDone?.Invoke();
            return;
        }

        var key = string.IsNullOrWhiteSpace(doneKey) ? currencyKey : doneKey;
        var batch = new Batch(key) { Left = Math.Min(quantity, MostInBatch), Done = onDone };
        if (newest.TryGetValue(key, out var former))
        {
            if (onDone is null || !overwriteAction) batch.Done = former.Done + onDone;
            former.Done = null;
        }

        newest[key] = batch;
        for (var i = 0; i < batch.Left; i++)
            flyers.Add(new Flyer(batch, currencyKey, from ?? ScreenLayers.Size / 2, to, duration, SecondsBetweenIcons * i));

        Appear();
    }

    void Appear()
    {
        if (shown is not null) return;
        shown = new LifetimeController();
        ScreenLayers.Add(this, LayerOrder, shown.Lifetime);
        Frame.On(FrameStep.Interface, shown.Lifetime, Move);
    }

    void Move()
    {
        var seconds = Clock.UnscaledDeltaTime;
        foreach (ref var flyer in CollectionsMarshal.AsSpan(flyers)) flyer.Passed += seconds;
        for (var i = flyers.Count - 1; i >= 0; i--)
        {
            if (flyers[i] is not { HasLanded: true, Batch: var batch }) continue;
            flyers[i] = flyers[^1];
            flyers.RemoveAt(flyers.Count - 1);
            if (--batch.Left == 0) End(batch);
        }

        notes.RemoveAll(static note => note.Until <= Clock.UnscaledTime || App.Current.Navigator is { Count: 1 }); // no page covers the counter any more
        if (told is { Start: var start } && (Clock.UnscaledTime > start + SecondsOfWords || Clock.UnscaledTime > start && Steering.IsTapped || App.Current.Navigator is { Count: 1 })) told = null;
        if (flyers.Count > 0 || notes.Count > 0 || told is not null) return;
        shown?.End();
        shown = null;
    }

    void End(Batch batch)
    {
        if (newest.GetValueOrDefault(batch.Key) == batch) newest.Remove(batch.Key);
        try
        {
            batch.Done?.Invoke();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"What follows the icons of '{batch.Key}' failed");
        }
    }

    static Vector2 MiddleOf(Element element) => element.ToCanvas(new Vector2(element.Bounds.Width, element.Bounds.Height) / 2);

    sealed class Batch(string key)
    {
        public string Key => key;

        /// <summary>Icons that still fly.</summary>
        public int Left { get; set; }

        public Action? Done { get; set; }
    }

    /// <summary>One icon. It leaves in any direction and then homes in along an arc.</summary>
    struct Flyer(Batch batch, string picture, Vector2 from, Func<Vector2> goal, float duration, float delay)
    {
        readonly Vector2 scattered = from + Chance.InDisc() * ScatterRadius;
        readonly float seconds = Math.Max(duration + Chance.Number(-DurationJitter, DurationJitter), LeastSeconds);
        readonly float turn = Chance.Number(-MostTurn, MostTurn), arc = Chance.Number(0.15f, 0.35f), wiggles = Chance.Number(6, 10), seed = Chance.Share() * 1000;

        /// <summary>Seconds since its batch started.</summary>
        public float Passed;

        public readonly Batch Batch => batch;

        public readonly bool HasLanded => Share >= 1;

        readonly float Share => Math.Min((Passed - delay) / seconds, 1);

        public readonly void Paint(Painter painter)
        {
            var share = Share;
            if (share < 0) return;
            var homing = Curves.Smooth(Math.Clamp((share - ScatterShare) / (1 - ScatterShare), 0, 1));
            var place = share <= ScatterShare ? Vector2.Lerp(from, scattered, Curves.Smooth(share / ScatterShare)) + Wiggle(1) : Home(homing) + Wiggle(1 - homing);
            var (scale, alpha) = (size(share), MathF.Round(opacity(share) * 8) / 8); // each shade is kept by the painter
            using var moved = painter.Place(default, place, turn * (1 - homing), scale, scale);
            painter.Picture(picture, SKRect.Create(place.X - IconSize / 2, place.Y - IconSize / 2, IconSize, IconSize), Color.White with { A = alpha });
        }

        readonly Vector2 Home(float share)
        {
            var to = goal();
            var way = to - scattered;
            var aside = new Vector2(-way.Y, way.X) * arc;
            var (first, second) = (scattered + way * 0.25f + aside, scattered + way * 0.75f + aside * 0.6f);
            var rest = 1 - share;
            var place = scattered * (rest * rest * rest) + first * (3 * rest * rest * share) + second * (3 * rest * share * share) + to * (share * share * share);
            return Vector2.Lerp(place, to, 0.08f * Curves.Smooth(share));
        }

        readonly Vector2 Wiggle(float strength)
        {
            var angle = (Passed + seed) * wiggles;
            return new Vector2(MathF.Sin(angle), MathF.Cos(0.8f * angle) * 0.75f) * (WiggleWidth * strength);
        }
    }
}
