using System.Numerics;
using SkiaSharp;

namespace Grellix.Game;

/// <summary>What an advert shows: one of two short stories on a meadow. Each tells itself within the advert's time.</summary>
static class AdvertScene
{
    static readonly Color spark = InterfaceColors.Coin.Shaded(0.6f);

    // Patches of other greens: place as a share of the picture, radius, light or dark.
    static readonly (float X, float Y, float Radius, bool IsLight)[] patches =
        [(0.1f, 0.15f, 150, true), (0.7f, 0.08f, 190, false), (0.95f, 0.5f, 150, true), (0.3f, 0.5f, 210, false), (0.05f, 0.9f, 160, true), (0.75f, 0.95f, 220, true)];

    /// <summary>Where the juggled ones end, seen from the juggler: on its head, beside it, and one on another.</summary>
    static readonly Vector2[] landings = [new(0, -182), new(-310, 90), new(310, 90), new(310, -8)];

    delegate void Story(Painter painter, SKRect place, float share, float time, int first);

    /// <param name="seconds">How long the advert runs.</param>
    public static PanelPicture Choose(float seconds)
    {
        Story story = Chance.Share() < 0.5f ? Catch : Juggle;
        var first = Chance.Whole(0, PaintedFigures.Units.Length);
        return (painter, place, time) =>
        {
            PaintMeadow(painter, place);
            story(painter, place, Math.Clamp(time / seconds, 0, 1), time, first);
        };
    }

    /// <summary>A unit strolls by and thinks of nothing. The creature does.</summary>
    static void Catch(Painter painter, SKRect place, float share, float time, int first)
    {
        var creature = new Vector2(place.Left + place.Width * 0.28f, place.Top + place.Height * 0.6f);
        var ground = creature.Y + 120;
        var meeting = new Vector2(place.Left + place.Width * 0.78f, ground - 54);
        var mouth = creature - new Vector2(0, 235);

        var stroll = Part(share, 0, 0.34f);
        var fright = Part(share, 0.42f, 0.5f);
        var flight = Smooth(Part(share, 0.52f, 0.74f));
        var party = Part(share, 0.74f, 1);

        var unit = Vector2.Lerp(meeting + new Vector2(place.Width * 0.35f, 0), meeting, stroll);
        unit.Y -= stroll < 1 ? MathF.Abs(MathF.Sin(stroll * MathF.PI * 4)) * 70 : Arch(fright) * 90;
        if (flight > 0) unit = Vector2.Lerp(meeting, mouth, flight) - new Vector2(0, Arch(flight) * 150);

        Vector2? reach = null;
        if (party <= 0 && share > 0.3f)
        {
            // It sneaks up close to the ground, and holds on from then on.
            var sneak = Smooth(Part(share, 0.3f, 0.5f));
            reach = flight > 0 ? unit + new Vector2(0, 40) : Vector2.Lerp(creature + new Vector2(150, 90), unit + new Vector2(-46, 30), sneak);
        }

        var jump = party > 0 ? MathF.Abs(MathF.Sin(party * MathF.PI * 2)) * 90 : 0;
        if (party <= 0) PaintedFigures.Creature(painter, creature, unit, time, reach, joy: flight);
        else
        {
            PaintedFigures.Creature(painter, creature, creature - new Vector2(-40, 200), time, null, jump, 1);
            PaintCoins(painter, mouth, ground, party);
        }

        if (party <= 0) PaintedFigures.Unit(painter, unit, PaintedFigures.Units[first], flight > 0 ? null : ground, flight * 540, Math.Max(fright, flight));
        else PaintSparks(painter, mouth, party);
    }

    /// <summary>Four units enjoy the ride. One lands on the juggler's head.</summary>
    static void Juggle(Painter painter, SKRect place, float share, float time, int first)
    {
        var creature = new Vector2(place.MidX, place.Top + place.Height * 0.68f);
        var ground = creature.Y + 120;
        var units = PaintedFigures.Units;
        var end = Smooth(Part(share, 0.76f, 0.9f));
        var party = Part(share, 0.86f, 1);

        Span<Vector2> places = stackalloc Vector2[units.Length];
        for (var i = 0; i < places.Length; i++)
        {
            var turn = MathF.Tau * (share * 2.6f + i / (float)places.Length);
            places[i] = Vector2.Lerp(creature + new Vector2(MathF.Sin(turn) * 300, -130 - MathF.Cos(turn) * 190), creature + landings[i], end);
        }

        var jump = Arch(Part(party, 0, 0.7f)) * 50;
        places[0].Y -= jump;
        PaintUnits(places, isBehind: true);
        PaintedFigures.Creature(painter, creature, places[0], time, null, jump, Math.Max(0.4f, party));
        PaintUnits(places, isBehind: false);
        if (party > 0) PaintSparks(painter, places[0] - new Vector2(0, 60), party);

        // On the way down they pass behind its back.
        void PaintUnits(ReadOnlySpan<Vector2> places, bool isBehind)
        {
            for (var i = 0; i < places.Length; i++)
            {
                if (isBehind != (end <= 0 && places[i].Y > creature.Y - 150)) continue;
                float? shadow = end >= 1 && landings[i].Y > 0 ? ground + 24 : null;
                PaintedFigures.Unit(painter, places[i], units[(i + first) % units.Length], shadow, (1 - end) * MathF.Sin(time * 6 + i) * 40, (1 - end) * 0.5f);
            }
        }
    }

    static void PaintMeadow(Painter painter, SKRect place)
    {
        painter.Box(place, PaintedFigures.Grass);
        foreach (var (x, y, radius, isLight) in patches)
            painter.Circle(new Vector2(place.Left + x * place.Width, place.Top + y * place.Height), radius, isLight ? PaintedFigures.LightGrass : PaintedFigures.DarkGrass);
        for (var i = 0; i < 24; i++)
        {
            var share = i / 23f;
            painter.Circle(new Vector2(place.Left + share * place.Width, place.Top + place.Height * (0.86f + MathF.Sin(share * 5) * 0.03f)), 74, PaintedFigures.Path);
        }
    }

    /// <summary>A fountain. Each coin flies its own way and bounces once.</summary>
    static void PaintCoins(Painter painter, Vector2 from, float ground, float share)
    {
        for (var i = 0; i < 13; i++)
        {
            var start = i * 5 % 13 * 0.02f;
            var flight = Part(share, start, start + 0.48f);
            var bounce = Part(share, start + 0.48f, start + 0.7f);
            if (flight <= 0) continue;

            var landing = new Vector2(from.X + 130 + (i - 5) * 58, ground + i * 7 % 4 * 20 - 20);
            var at = Vector2.Lerp(from, landing, flight) - new Vector2(0, Arch(flight) * (120 + i * 3 % 5 * 30) + Arch(bounce) * 44);
            var width = bounce >= 1 ? 1 : 0.3f + 0.7f * MathF.Abs(MathF.Cos(share * 16 + i));
            using var spinning = painter.Place(default, at, 0, width, 1);
            painter.Circle(at + new Vector2(0, 4), 27, InterfaceColors.Coin.Shaded(-0.35f));
            painter.Circle(at, 26, InterfaceColors.Coin);
            painter.Circle(at, 17, InterfaceColors.Coin.Shaded(-0.14f));
            painter.Circle(at - new Vector2(7, 8), 6, spark);
        }
    }

    static void PaintSparks(Painter painter, Vector2 at, float share)
    {
        var left = 1 - Math.Min(share * 1.8f, 1);
        if (left <= 0) return;
        for (var i = 0; i < 10; i++)
        {
            var (sine, cosine) = MathF.SinCos(i * MathF.Tau / 10);
            var from = at + new Vector2(sine, cosine) * (60 + 260 * (1 - left));
            painter.Line(from, from + new Vector2(sine, cosine) * 50 * left, spark, 14 * left);
        }
    }

    /// <summary>How much of a part of the whole has passed.</summary>
    static float Part(float share, float from, float to) => Math.Clamp((share - from) / (to - from), 0, 1);

    static float Smooth(float share) => share * share * (3 - 2 * share);

    /// <summary>Up and down again.</summary>
    static float Arch(float share) => 4 * share * (1 - share);
}
