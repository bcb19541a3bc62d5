using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Engine;

/// <summary>Elements as views move them from code: y upwards. Where they stand is known once they are laid out.</summary>
public static class Placing
{
    /// <summary>Canvas units in one unit of the interface's own world, which is 10 high.</summary>
    public const float UnitsPerWorld = 192;

    extension(Element element)
    {
        /// <summary>Where its pivot is on the screen, from the middle, so that elements of different views can be compared.</summary>
        public Vector3 Position
        {
            get => ToWorld(element.ToCanvas(element.Pivot));
            set => element.LocalPosition = element.Parent is { } parent ? parent.ToLocalPosition(value) : value * UnitsPerWorld;
        }

        /// <summary>Where its pivot is from the middle of its parent, in canvas units.</summary>
        public Vector3 LocalPosition
        {
            get => element.Parent is { } parent ? parent.FromMiddle(element.ToParent(element.Pivot)) : default;
            set
            {
                var moved = value - element.LocalPosition;
                element.AnchoredPosition += new Vector2(moved.X, moved.Y);
            }
        }

        /// <summary>How far it is from where its layout puts it.</summary>
        public Vector2 AnchoredPosition
        {
            get => new(element.at.X, -element.at.Y);
            set
            {
                if (element.AnchoredPosition == value) return;
                element.at = new Vector2(value.X, -value.Y);
                element.ChangeLook();
            }
        }

        public Vector2 Size
        {
            get => new(element.Bounds.Width, element.Bounds.Height);
            set
            {
                (element.width, element.height) = (value.X, value.Y);
                element.ChangeLayout();
            }
        }

        public Vector2 Scale
        {
            get => element.scale;
            set
            {
                if (element.scale == value) return;
                element.scale = value;
                element.ChangeLook();
            }
        }

        /// <summary>In degrees, clockwise.</summary>
        public float Turn
        {
            get => element.turn;
            set
            {
                if (element.turn == value) return;
                element.turn = value;
                element.ChangeLook();
            }
        }

        /// <summary>Its place among its siblings. The last one stands in front.</summary>
        public int SiblingIndex
        {
            get => element.Parent?.children.IndexOf(element) ?? 0;
            set => element.Parent?.Insert(value, element);
        }

        Vector2 Pivot => new Vector2(element.Bounds.Width, element.Bounds.Height) * element.pivot;

        /// <summary>A point of the screen as a place within this element, from its middle.</summary>
        public Vector3 ToLocalPosition(Vector3 position) => element.FromMiddle(element.FromCanvas(ToCanvas(position)));

        /// <param name="parent">The new parent. It stands in front of its other children.</param>
        /// <param name="keepsPlace">It stays where it is on the screen.</param>
        public void SetParent(Element parent, bool keepsPlace = true)
        {
            var place = element.Position;
            parent.Add(element);
            if (!keepsPlace) return;
            element.Layer?.Update();
            element.Position = place;
        }

        public Tween MoveTo(Vector3 position, float seconds) => Tween.To(element, static one => one.Position, static (one, value) => one.Position = value, position, seconds);

        public Tween MoveLocalTo(Vector3 position, float seconds) =>
            Tween.To(element, static one => one.LocalPosition, static (one, value) => one.LocalPosition = value, position, seconds);

        /// <summary>Moves smoothly through points within its parent.</summary>
        public Tween MoveLocalAlong(float seconds, params ReadOnlySpan<Vector3> points) =>
            Tween.Along(element, static one => one.LocalPosition, static (one, value) => one.LocalPosition = value, seconds, points);

        /// <param name="endValue">Where it goes, from where its layout puts it.</param>
        /// <param name="duration">In seconds.</param>
        /// <param name="snapping">Stays on whole units on its way.</param>
        public Tween AnchoredMove(Vector2 endValue, float duration, bool snapping = false) => Tween.To(
            element,
            static one => one.AnchoredPosition,
            snapping ? static (one, value) => one.AnchoredPosition = new Vector2(MathF.Round(value.X), MathF.Round(value.Y)) : static (one, value) => one.AnchoredPosition = value,
            endValue,
            duration);

        public Tween ScaleTo(Vector2 scale, float seconds) => Tween.To(element, static one => one.Scale, static (one, value) => one.Scale = value, scale, seconds);

        public Tween TurnTo(float degrees, float seconds) => Tween.To(element, static one => one.Turn, static (one, value) => one.Turn = value, degrees, seconds);

        public Tween FadeTo(float opacity, float seconds) => Tween.To(element, static one => one.Opacity, static (one, value) => one.Opacity = value, opacity, seconds);

        Vector3 FromMiddle(Vector2 point) => new(point.X - element.Bounds.Width / 2, element.Bounds.Height / 2 - point.Y, 0);
    }

    static Vector3 ToWorld(Vector2 point) => new((point.X - ScreenLayers.Size.X / 2) / UnitsPerWorld, (ScreenLayers.Size.Y / 2 - point.Y) / UnitsPerWorld, 0);

    static Vector2 ToCanvas(Vector3 position) => new(position.X * UnitsPerWorld + ScreenLayers.Size.X / 2, ScreenLayers.Size.Y / 2 - position.Y * UnitsPerWorld);
}
