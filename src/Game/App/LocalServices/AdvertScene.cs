/*
 * Paints the short stories of an advert from nothing but the time that has passed. Choose picks a
 * story and a first unit and returns a closure; each call of it paints the meadow and then the
 * story over it. No state is kept between frames: a story cuts its share of the run into phases
 * with Part, eases them with Smooth and Arch, and computes each position anew. Many phases begin
 * where another ends, so whoever moves one bound has to check its neighbours.
 */
using System.Numerics;
using SkiaSharp;

namespace Grellix.Game;

/// <summary>What an advert shows: short stories on a meadow, which take turns. Each tells itself within the advert's time.</summary>
static class AdvertScene
{
    /// <summary>
    /// Choose goes round by remainder: numbers 0, 1, 2 and 3 give Catch, Statues, Juggle and Catch.
    /// A negative number would give a negative index.
    /// </summary>
    static readonly Story[] stories = [Catch, Statues, Juggle];

    static readonly Color spark = InterfaceColors.Coin.Shaded(0.6f);

    // Patches of other greens: place as a share of the picture, radius, light or dark.
    static readonly (float X, float Y, float Radius, bool IsLight)[] patches =
        [(0.1f, 0.15f, 150, true), (0.7f, 0.08f, 190, false), (0.95f, 0.5f, 150, true), (0.3f, 0.5f, 210, false), (0.05f, 0.9f, 160, true), (0.75f, 0.95f, 220, true)];

    // Trees behind the path, and white and pink flowers around it.
    static readonly (float X, float Y, float Size)[] trees = [(0.07f, 0.24f, 1), (0.2f, 0.14f, 0.8f), (0.62f, 0.16f, 0.9f), (0.94f, 0.3f, 1.15f)];
    static readonly (float X, float Y, bool IsWhite)[] flowers =
        [(0.42f, 0.2f, false), (0.8f, 0.34f, true), (0.53f, 0.4f, false), (0.12f, 0.5f, true), (0.96f, 0.62f, false), (0.3f, 0.96f, true), (0.66f, 0.97f, false)];

    /// <summary>Where the juggled ones end, seen from the juggler: on its head, beside it, and one on another.</summary>
    static readonly Vector2[] landings = [new(0, -182), new(-310, 90), new(310, 90), new(310, -8)];

    /// <summary>Where those end who have sneaked up: on and around the head.</summary>
    static readonly Vector2[] hugs = [new(-128, -70), new(0, -182), new(128, -70), new(-170, 60)];

    /// <summary>
    /// The share runs from 0 to 1 and drives the plot. The time is in seconds, isn't clamped and
    /// only feeds swaying and wobbling. The last one is an index into PaintedFigures.Units.
    /// </summary>
    delegate void Story(Painter painter, SKRect place, float share, float time, int first);

    /// <param name="number">Counts the adverts.</param>
    /// <param name="seconds">How long this one runs.</param>
    public static PanelPicture Choose(int number, float seconds)
    {
        var story = stories[number % stories.Length];
        // Drawn once and captured, so the same unit plays the part in each frame.
        var first = Chance.Whole(0, PaintedFigures.Units.Length);
        return (painter, place, time) =>
        {
            PaintMeadow(painter, place, time);
            // After its seconds the story rests at share 1, its last picture, while the trees sway
            // on.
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

        // With 10 seconds the stroll ends at 3.4, the fright lasts from 4.2 to 5, the flight from
        // 5.2 to 7.4, and the party fills the rest.
        var stroll = Part(share, 0, 0.34f);
        var fright = Part(share, 0.42f, 0.5f);
        var flight = Smooth(Part(share, 0.52f, 0.74f));
        var party = Part(share, 0.74f, 1);

        var unit = Vector2.Lerp(meeting + new Vector2(place.Width * 0.35f, 0), meeting, stroll);
        // Four hops on the way in, as the sine passes four half waves. Once it has arrived, the
        // fright is a single jump, 90 high at share 0.46.
        unit.Y -= stroll < 1 ? MathF.Abs(MathF.Sin(stroll * MathF.PI * 4)) * 70 : Arch(fright) * 90;
        // Replaces the position from above altogether: a curve from the meeting point to the
        // mouth, 150 above the straight line at its middle.
        if (flight > 0) unit = Vector2.Lerp(meeting, mouth, flight) - new Vector2(0, Arch(flight) * 150);

        Vector2? reach = null;
        if (party <= 0 && share > 0.3f)
        {
            // It sneaks up close to the ground, and holds on from then on.
            var sneak = Smooth(Part(share, 0.3f, 0.5f));
            // From share 0.5 to 0.52 the tentacle is at the unit already. In flight it follows the
            // unit, which is why the unit's position has to be computed first.
            reach = flight > 0 ? unit + new Vector2(0, 40) : Vector2.Lerp(creature + new Vector2(150, 90), unit + new Vector2(-46, 30), sneak);
        }

        var jump = party > 0 ? MathF.Abs(MathF.Sin(party * MathF.PI * 2)) * 90 : 0;
        // Flight ends and party begins at the same share, 0.74, so the unit reaches the mouth just
        // before it is no longer painted and the coins come out there.
        if (party <= 0) PaintedFigures.Creature(painter, creature, unit, time, reach, joy: flight);
        else
        {
            PaintedFigures.Creature(painter, creature, creature - new Vector2(-40, 200), time, null, jump, 1);
            PaintCoins(painter, mouth, ground, party);
        }

        if (party <= 0) PaintedFigures.Unit(painter, unit, PaintedFigures.Units[first], flight > 0 ? null : ground, flight * 540, Math.Max(fright, flight));
        else PaintSparks(painter, mouth, party);
    }

    /// <summary>They sneak up on the creature, and stand still whenever it looks.</summary>
    static void Statues(Painter painter, SKRect place, float share, float time, int first)
    {
        var creature = new Vector2(place.Left + place.Width * 0.76f, place.Top + place.Height * 0.6f);
        var ground = creature.Y + 120;
        var units = PaintedFigures.Units;
        // Rises from 0.3 to 0.36, stays 1, and falls from 0.54 to 0.6. The second ramp starts
        // after the first has ended, so the difference stays between 0 and 1.
        var suspicion = Smooth(Part(share, 0.3f, 0.36f)) - Smooth(Part(share, 0.54f, 0.6f));
        // Three quarters of the way by share 0.32, then a halt until 0.6, then the rest. The
        // creature's suspicion covers the halt.
        var way = 0.75f * Part(share, 0, 0.32f) + 0.25f * Part(share, 0.6f, 0.76f);
        var party = Part(share, 0.78f, 1);
        var jump = MathF.Abs(MathF.Sin(party * MathF.PI * 2)) * 60;

        PaintedFigures.Creature(painter, creature, creature + new Vector2(200 - 400 * suspicion, 20 - party * 200), time, null, jump, party);
        // Backwards, so that the first, who stands nearest to the creature, is painted over the
        // others. Each needs a place in hugs, so there can't be more units than hugs.
        for (var i = units.Length - 1; i >= 0; i--)
        {
            var end = creature + new Vector2(-185 - i * 92, 66 + i % 2 * 26);
            var at = end - new Vector2((1 - way) * place.Width * 0.7f, 0);
            // Depends on the way and not on the time, so whoever stops walking also stops in
            // mid-hop. At the halt, way 0.75, the first hangs at the full 34 and the second at
            // about 21.
            var hop = MathF.Abs(MathF.Sin(way * MathF.PI * 6 + i * 0.9f)) * 34;
            // Each leaps 0.06 of the party after the one before: the first from 0 to 0.4, the
            // fourth from 0.18 to 0.58.
            var leap = Smooth(Part(party, i * 0.06f, 0.4f + i * 0.06f));
            // The creature's jump is taken off the goal, so those who have landed go up and down
            // with it.
            if (leap > 0) at = Vector2.Lerp(at, creature + hugs[i] - new Vector2(0, jump), leap) - new Vector2(0, Arch(leap) * 130);
            else at.Y -= hop;
            // Whoever was caught in the air wobbles there.
            var wobble = suspicion * MathF.Sin(time * 30 + i) * 5;
            PaintedFigures.Unit(painter, at, units[(i + first) % units.Length], leap > 0 ? null : end.Y + 54, wobble - leap * (1 - leap) * 200, suspicion);
        }

        // Begins when the first leap is over, and stretches the remaining 0.6 to a whole share.
        if (party > 0.4f) PaintSparks(painter, creature - new Vector2(0, 200 + jump), (party - 0.4f) / 0.6f);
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
            // They start evenly spread over the round, a quarter turn apart if there are four, and
            // would make 2.6 rounds. From share 0.76 on they are drawn out of it to their
            // landings, of which each unit needs one.
            places[i] = Vector2.Lerp(Juggled(creature, share * 2.6f + i / (float)places.Length), creature + landings[i], end);
        }

        var jump = Arch(Part(party, 0, 0.7f)) * 50;
        // The first lands on the head, so it has to rise with the creature's jump.
        places[0].Y -= jump;

        // One tentacle takes each of them along and throws it up.
        var throwing = (share * 2.6f + 0.19f) * places.Length % 1;
        // Counted in turns of the round. With four units, one passes turn 0.56, low on the left,
        // just when throwing is 0. The hand goes up with it at the same speed to 0.735, then
        // returns during the last 0.3 to meet the next one.
        var hand = 0.56f + (throwing < 0.7f ? throwing : 0.7f * (1 - Smooth(Part(throwing, 0.7f, 1)))) / places.Length;
        Vector2? reach = end > 0 ? null : Juggled(creature, hand) + new Vector2(0, 50);

        // The creature is painted between the two calls. Their conditions are opposites, so each
        // unit is painted exactly once.
        PaintUnits(places, isBehind: true);
        PaintedFigures.Creature(painter, creature, places[0], time, reach, jump, Math.Max(0.4f, party));
        PaintUnits(places, isBehind: false);
        if (party > 0) PaintSparks(painter, places[0] - new Vector2(0, 60), party);

        // On the way down they pass behind its back.
        void PaintUnits(ReadOnlySpan<Vector2> places, bool isBehind)
        {
            for (var i = 0; i < places.Length; i++)
            {
                // Behind is the lower part of the round, about turn 0.23 to 0.77. Once the landing
                // begins, all are in front.
                if (isBehind != (end <= 0 && places[i].Y > creature.Y - 150)) continue;
                // Only those who end on the ground get a shadow, not the one on the head nor the
                // one on top of another.
                float? shadow = end >= 1 && landings[i].Y > 0 ? ground + 24 : null;
                PaintedFigures.Unit(painter, places[i], units[(i + first) % units.Length], shadow, (1 - end) * MathF.Sin(time * 6 + i) * 40, (1 - end) * 0.5f);
            }
        }
    }

    /// <summary>The round in which they fly, clockwise from the top.</summary>
    static Vector2 Juggled(Vector2 juggler, float turn)
    {
        var (sine, cosine) = MathF.SinCos(turn * MathF.Tau);
        // Turn 0 is 320 above the juggler, 0.25 is at the right, and 0.5 is 60 below. The height
        // grows downwards, hence the minus.
        return juggler + new Vector2(sine * 300, -130 - cosine * 190);
    }

    /// <summary>
    /// The order makes the layers: grass, patches, path, flowers, trees, and whatever the story
    /// paints afterwards.
    /// </summary>
    static void PaintMeadow(Painter painter, SKRect place, float time)
    {
        painter.Box(place, PaintedFigures.Grass);
        foreach (var (x, y, radius, isLight) in patches) painter.Circle(At(x, y), radius, isLight ? PaintedFigures.LightGrass : PaintedFigures.DarkGrass);
        for (var i = 0; i <= 50; i++)
        {
            var share = i / 50f;
            // The path is 51 discs in a row along a flat wave between 0.83 and 0.89 of the height.
            // They have to overlap to look like one band.
            painter.Circle(At(share, 0.86f + MathF.Sin(share * 5) * 0.03f), 74, PaintedFigures.Path);
        }

        foreach (var (x, y, isWhite) in flowers) PaintFlower(painter, At(x, y), isWhite ? Color.White : PaintedFigures.Units[1]);
        // The place goes into the phase, so the trees don't sway in step.
        foreach (var (x, y, size) in trees) PaintTree(painter, At(x, y), size, MathF.Sin(time * 1.6f + x * 9) * 5);

        Vector2 At(float x, float y) => new(place.Left + x * place.Width, place.Top + y * place.Height);
    }

    static void PaintTree(Painter painter, Vector2 at, float size, float sway)
    {
        using var sized = painter.Place(default, at, 0, size, size);
        painter.Line(at, at - new Vector2(0, 40), PaintedFigures.Trunk, 22);
        for (var i = 0; i < 6; i++)
        {
            // The lowest bough stays put and the topmost takes the whole sway, so the tree bends
            // from its trunk. The halves shrink from 46 to 1, which makes the tip.
            var middle = at + new Vector2(sway * i / 5, -44 - i * 20);
            var half = new Vector2(46 - i * 9, 0);
            painter.Line(middle - half, middle + half, PaintedFigures.Leaves.Shaded(i * 0.04f), 30);
        }
    }

    static void PaintFlower(Painter painter, Vector2 at, Color petals)
    {
        for (var i = 0; i < 5; i++)
        {
            var (sine, cosine) = MathF.SinCos(i * MathF.Tau / 5);
            painter.Circle(at + new Vector2(sine, cosine) * 9, 7, petals);
        }

        // Last, to cover the spot where the petals meet.
        painter.Circle(at, 6, InterfaceColors.Coin);
    }

    /// <summary>A fountain. Each coin flies its own way and bounces once.</summary>
    static void PaintCoins(Painter painter, Vector2 from, float ground, float share)
    {
        for (var i = 0; i < 13; i++)
        {
            // 5 and 13 share no divisor, so each coin gets its own start, mixed up: 0, 0.1, 0.2,
            // 0.04 and so on up to 0.24. The last one has bounced by 0.94, before the share ends.
            var start = i * 5 % 13 * 0.02f;
            var flight = Part(share, start, start + 0.48f);
            var bounce = Part(share, start + 0.48f, start + 0.7f);
            if (flight <= 0) continue;

            var landing = new Vector2(from.X + 130 + (i - 5) * 58, ground + i * 7 % 4 * 20 - 20);
            var at = Vector2.Lerp(from, landing, flight) - new Vector2(0, Arch(flight) * (120 + i * 3 % 5 * 30) + Arch(bounce) * 44);
            // Squeezing the width looks like spinning; it never falls below 0.3. After the bounce
            // the coin lies still at full width.
            var width = bounce >= 1 ? 1 : 0.3f + 0.7f * MathF.Abs(MathF.Cos(share * 16 + i));
            // Ends with each pass of the loop, so one coin's squeeze doesn't reach the next.
            using var spinning = painter.Place(default, at, 0, width, 1);
            painter.Circle(at + new Vector2(0, 4), 27, InterfaceColors.Coin.Shaded(-0.35f));
            painter.Circle(at, 26, InterfaceColors.Coin);
            painter.Circle(at, 17, InterfaceColors.Coin.Shaded(-0.14f));
            painter.Circle(at - new Vector2(7, 8), 6, spark);
        }
    }

    static void PaintSparks(Painter painter, Vector2 at, float share)
    {
        // The rays run outwards from 60 to 320 while they get shorter and thinner, and are gone at
        // a share of about 0.56.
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

    /// <summary>
    /// Slow at both ends: 0.25 becomes 0.16, and 0.5 stays 0.5. It expects a share from 0 to 1, as
    /// Part gives it.
    /// </summary>
    static float Smooth(float share) => share * share * (3 - 2 * share);

    /// <summary>Up and down again.</summary>
    static float Arch(float share) => 4 * share * (1 - share);
}
