using System.Numerics;
using System.Runtime.InteropServices;

namespace Grellix.Engine;

/// <summary>
/// Pointers, wheel and keys of this frame. The window feeds it whenever it likes; the frame's first step turns what has
/// arrived into the state of this frame. A press and its release never fall into the same one, so none is missed.
/// </summary>
public static class Input
{
    const int KeyCount = (int)KeyCode.Other + 1;

    [ThreadStatic] static State? state;

    static State Current => state ??= new State();

    /// <summary>All pointers that are down, and those that were released in this frame.</summary>
    public static ReadOnlySpan<Pointer> Pointers => CollectionsMarshal.AsSpan(Current.Pointers);

    /// <summary>Where the mouse is, pressed or not.</summary>
    public static Vector2 MousePosition => Current.MousePosition;

    /// <summary>How far the wheel turned in this frame, upwards positive, unless a layer took it.</summary>
    public static float Wheel => Current.Wheel;

    /// <summary>What was typed in this frame, unless a layer took it.</summary>
    public static ReadOnlySpan<char> TypedText => Current.KeysAreTaken ? default : CollectionsMarshal.AsSpan(Current.Text);

    /// <summary>Whether any key or pointer went down in this frame, whoever took it.</summary>
    public static bool IsAnythingPressed => Current.IsAnythingPressed;

    /// <summary>Whether any key or pointer is down, whoever took it.</summary>
    public static bool IsAnythingHeld => Current.Pointers.Count > 0 || Current.Held.AsSpan().Contains(true);

    public static bool IsHeld(KeyCode key) => !Current.KeysAreTaken && Current.Held[(int)key];

    /// <summary>Whether the key went down in this frame.</summary>
    public static bool IsPressed(KeyCode key) => !Current.KeysAreTaken && Current.Pressed[(int)key];

    /// <summary>For a text field, which has the keys to itself.</summary>
    internal static bool IsShortcutHeld => Current.Held[(int)KeyCode.Control] || Current.Held[(int)KeyCode.Command];

    /// <summary>"Horizontal" or "Vertical", from -1 to 1, by arrows or letters. Going slantwise isn't faster.</summary>
    public static float Axis(string name)
    {
        var across = Direction(KeyCode.Left, KeyCode.A, KeyCode.Right, KeyCode.D);
        var along = Direction(KeyCode.Down, KeyCode.S, KeyCode.Up, KeyCode.W);
        var value = name switch
        {
            "Horizontal" => across,
            "Vertical" => along,
            _ => throw new ArgumentException($"There is no axis '{name}'"),
        };
        return across != 0 && along != 0 ? value * 0.70710678f : value;
    }

    static int Direction(KeyCode less, KeyCode less2, KeyCode more, KeyCode more2) =>
        (IsHeld(more) || IsHeld(more2) ? 1 : 0) - (IsHeld(less) || IsHeld(less2) ? 1 : 0);

    public static void PointerDown(int number, Vector2 position) => Current.Add(new Arrived(Kind.PointerDown, number, position));

    public static void PointerMoved(int number, Vector2 position) => Current.Add(new Arrived(Kind.PointerMoved, number, position));

    public static void PointerUp(int number, Vector2 position) => Current.Add(new Arrived(Kind.PointerUp, number, position));

    /// <summary>The pointer is gone without having been released, as when the window loses it.</summary>
    public static void PointerLost(int number) => Current.Add(new Arrived(Kind.PointerLost, number));

    public static void MouseAt(Vector2 position) => Current.MousePosition = position;

    public static void WheelTurned(float amount) => Current.Add(new Arrived(Kind.Wheel, 0, new Vector2(0, amount)));

    public static void KeyDown(KeyCode key) => Current.Add(new Arrived(Kind.KeyDown, (int)key));

    /// <summary>The key is held and repeats itself, as for deleting letters.</summary>
    public static void KeyRepeated(KeyCode key) => Current.Add(new Arrived(Kind.KeyRepeated, (int)key));

    public static void KeyUp(KeyCode key) => Current.Add(new Arrived(Kind.KeyUp, (int)key));

    public static void Typed(ReadOnlySpan<char> text)
    {
        foreach (var letter in text) Current.Add(new Arrived(Kind.Text, letter));
    }

    enum Kind
    {
        PointerDown,
        PointerMoved,
        PointerUp,
        PointerLost,
        Wheel,
        KeyDown,
        KeyRepeated,
        KeyUp,
        Text,
    }

    readonly record struct Arrived(Kind Kind, int Number, Vector2 Position = default);

    sealed class State
    {
        public readonly List<Pointer> Pointers = [];
        public readonly List<char> Text = [];
        public readonly bool[] Held = new bool[KeyCount];
        public readonly bool[] Pressed = new bool[KeyCount];
        public Vector2 MousePosition;
        public float Wheel;
        public bool KeysAreTaken, IsAnythingPressed;

        readonly List<Arrived> arrived = [];
        readonly List<Arrived> layerKeys = [];

        public State() => Frame.On(FrameStep.Input, Lifetime.Eternal, Update);

        public void Add(Arrived input) => arrived.Add(input);

        /// <summary>Begins a new frame and hands its input to the layers, the topmost first.</summary>
        void Update()
        {
            BeginFrame();
            var keyLayer = ScreenLayers.TopmostKeyTaker();
            KeysAreTaken = keyLayer is not null;

            var kept = 0;
            for (var i = 0; i < arrived.Count; i++)
                if (!TryApply(arrived[i], CollectionsMarshal.AsSpan(arrived)[..kept]))
                    arrived[kept++] = arrived[i];
            arrived.RemoveRange(kept, arrived.Count - kept);

            // Layers may do anything now, also ask for the state of this frame, so it is complete by then.
            for (var i = 0; i < Pointers.Count; i++) Tell(Pointers[i]);
            if (Wheel != 0 && ScreenLayers.LayerAt(MousePosition) is { } wheelLayer)
            {
                var amount = Wheel;
                Wheel = 0;
                Tell(wheelLayer, amount);
            }

            // An answered box is gone at its first key; what comes after isn't meant for the next box.
            for (var i = 0; i < layerKeys.Count && keyLayer is { TakesKeys: true } && ScreenLayers.Has(keyLayer); i++)
                Tell(keyLayer, layerKeys[i]);
        }

        void BeginFrame()
        {
            Text.Clear();
            layerKeys.Clear();
            Array.Clear(Pressed);
            Wheel = 0;
            IsAnythingPressed = false;
            Pointers.RemoveAll(static pointer => !pointer.IsDown);
            foreach (ref var pointer in CollectionsMarshal.AsSpan(Pointers))
                pointer = pointer with { Movement = default, Phase = PointerPhase.Held };
        }

        /// <summary>Not yet if the same pointer or key has already gone down or up in this frame, or waits for the next one.</summary>
        bool TryApply(Arrived input, ReadOnlySpan<Arrived> waiting)
        {
            var isPointer = input.Kind <= Kind.PointerLost;
            var isKey = input.Kind is Kind.KeyDown or Kind.KeyRepeated or Kind.KeyUp;
            foreach (var other in waiting)
                if (other.Number == input.Number && (isPointer ? other.Kind <= Kind.PointerLost : isKey && other.Kind is Kind.KeyDown or Kind.KeyRepeated or Kind.KeyUp))
                    return false;

            if (isPointer) return TryApplyPointer(input);
            switch (input.Kind)
            {
                case Kind.Wheel:
                    Wheel += input.Position.Y;
                    break;
                case Kind.Text:
                    Text.Add((char)input.Number);
                    layerKeys.Add(input);
                    break;
                case Kind.KeyDown:
                    Held[input.Number] = Pressed[input.Number] = IsAnythingPressed = true;
                    layerKeys.Add(input);
                    break;
                case Kind.KeyRepeated:
                    layerKeys.Add(input);
                    break;
                case Kind.KeyUp when Pressed[input.Number]:
                    return false;
                case Kind.KeyUp:
                    Held[input.Number] = false;
                    break;
            }

            return true;
        }

        bool TryApplyPointer(Arrived input)
        {
            var index = Pointers.FindIndex(pointer => pointer.Number == input.Number);
            if (input.Kind == Kind.PointerDown)
            {
                if (index >= 0 && !Pointers[index].IsDown) return false;
                if (index >= 0) return true; // already down
                Pointers.Add(new Pointer(input.Number, input.Position, default, PointerPhase.Pressed, ScreenLayers.LayerAt(input.Position)));
                IsAnythingPressed = true;
                return true;
            }

            if (index < 0 || !Pointers[index].IsDown) return true;
            ref var pointer = ref CollectionsMarshal.AsSpan(Pointers)[index];
            if (pointer.Phase == PointerPhase.Pressed) return false;
            pointer = input.Kind switch
            {
                Kind.PointerLost => pointer with { Phase = PointerPhase.Cancelled },
                Kind.PointerUp => Moved(pointer, input.Position) with { Phase = PointerPhase.Released },
                _ => Moved(pointer, input.Position),
            };
            return true;
        }

        static Pointer Moved(in Pointer pointer, Vector2 position) => position == pointer.Position
            ? pointer
            : pointer with { Position = position, Movement = pointer.Movement + position - pointer.Position, Phase = PointerPhase.Moved };

        static void Tell(in Pointer pointer)
        {
            if (pointer.Owner is not { } layer || !ScreenLayers.Has(layer)) return;
            try
            {
                layer.OnPointer(pointer);
            }
            catch (Exception exception)
            {
                Report(exception, layer);
            }
        }

        void Tell(ScreenLayer layer, float wheel)
        {
            try
            {
                layer.OnWheel(MousePosition, wheel);
            }
            catch (Exception exception)
            {
                Report(exception, layer);
            }
        }

        static void Tell(ScreenLayer layer, Arrived key)
        {
            try
            {
                if (key.Kind == Kind.Text) layer.OnText((char)key.Number);
                else layer.OnKey((KeyCode)key.Number);
            }
            catch (Exception exception)
            {
                Report(exception, layer);
            }
        }

        static void Report(Exception exception, ScreenLayer layer) =>
            Log.Exception(exception, $"The layer {layer.GetType().Name} failed at input");
    }
}
