/*
 * Answers queries about the colliders that are switched on and reports their contacts. Add and
 * Remove split them between a grid for still ones and a list for moving ones. Ray and Touches take
 * still candidates from the grid, then go through the moving ones. FindContacts collects the
 * touching pairs, compares their keys with those of the call before and tells listeners the
 * difference. The list near is shared, so its content holds only until the next Gather.
 */
using System.Numerics;

namespace Grellix.Engine;

/// <summary>Who touches whom, and what a ray meets. Queries use the places of the moment, so nothing needs telling after a teleport.</summary>
public sealed class Physics
{
    readonly List<Collider> colliders = [], moving = [], near = [];
    readonly ColliderGrid still = new();
    readonly List<Entry> sorted = [];
    readonly HashSet<(int, int)> known = [], found = [];
    List<Contact> contacts = [], former = [];
    int made;

    /// <summary>All that are switched on.</summary>
    public IReadOnlyList<Collider> Colliders => colliders;

    /// <summary>The first solid thing on the way. The flat ground counts only for a ray that goes on below it; what the ray starts in doesn't.</summary>
    public bool Ray(Vector3 from, Vector3 direction, float length, Layers layers, out Vector3 point)
    {
        point = from;
        var size = direction.Length();
        // Written with negations so that NaN is turned away as well.
        if (!(size > 1e-9f) || !(length > 0)) return false;

        // With a direction of length 1, what Meets returns is a distance and can be compared with
        // length.
        direction /= size;
        var nearest = float.PositiveInfinity;
        // From height 3 with direction.Y -0.5 and length 10 the ray ends at -2, so the ground is
        // met at 3 / 0.5 = 6. A ray that ends exactly at height 0 doesn't meet it.
        if (layers.Has(0) && from.Y >= 0 && direction.Y < 0 && from.Y + direction.Y * length < 0) nearest = from.Y / -direction.Y;
        var end = from + direction * length;
        still.Gather(new Vector2(from.X, from.Z), new Vector2(end.X, end.Z), near);
        foreach (var collider in near) Meet(collider);
        foreach (var collider in moving) Meet(collider);

        void Meet(Collider collider)
        {
            if (!collider.trigger && layers.Has(collider.Layer) && collider.Body.Meets(from, direction, out var at) && at <= length && at < nearest) nearest = at;
        }

        if (float.IsPositiveInfinity(nearest)) return false;
        point = from + direction * nearest;
        return true;
    }

    /// <summary>Is a solid thing inside this ball? The ground isn't one.</summary>
    public bool Touches(Vector3 centre, float radius, Layers layers)
    {
        still.Gather(new Vector2(centre.X, centre.Z), radius, near);
        foreach (var collider in near)
            if (Touches(collider)) return true;
        foreach (var collider in moving)
            if (Touches(collider)) return true;
        return false;

        bool Touches(Collider collider) => !collider.trigger && layers.Has(collider.Layer) && collider.Body.Touches(centre, radius);
    }

    /// <summary>Tells the scripts who came and who left since the last frame.</summary>
    public void FindContacts()
    {
        (contacts, former) = (former, contacts);
        // After the swap this is the list emptied at the end of the last call, while former holds
        // that call's contacts.
        contacts.Clear();
        found.Clear();
        Sweep();

        // Sweep is over by now, so a listener may switch colliders on or off without disturbing
        // its loops. Those who left are told before those who came.
        foreach (var contact in former)
            if (!found.Contains(contact.Key)) contact.Tell(entered: false);
        foreach (var contact in contacts)
            if (!known.Contains(contact.Key)) contact.Tell(entered: true);

        known.Clear();
        foreach (var contact in contacts) known.Add(contact.Key);
        former.Clear();
    }

    internal int Add(Collider collider)
    {
        collider.Place = colliders.Count;
        colliders.Add(collider);
        if (collider.IsStill) still.Add(collider);
        else moving.Add(collider);
        // A collider switched off and on again gets a new number, so its old contact ends and a
        // new one begins even if it never moved.
        return ++made;
    }

    internal void Remove(Collider collider)
    {
        var last = colliders[^1];
        // The last one takes the freed place, so nothing else has to shift. With four in the list,
        // removing place 1 moves the one at 3 there. This relies on Place being right for each
        // collider.
        colliders[last.Place = collider.Place] = last;
        colliders.RemoveAt(colliders.Count - 1);
        if (collider.IsStill) still.Remove(collider);
        else moving.Remove(collider);
    }

    /// <summary>Along x, whoever begins before another ends may touch it. What stands still only meets what moves.</summary>
    void Sweep()
    {
        sorted.Clear();
        foreach (var collider in moving)
        {
            ref readonly var body = ref collider.Body;
            sorted.Add(new Entry(collider, body.Centre.X - body.Reach, body.Centre.X + body.Reach, collider.trigger));
            still.Gather(body.Centre, body.Reach, near);
            foreach (var other in near) Meet(collider, other);
        }

        // Equal starts are ordered by number, because Sort alone doesn't keep a fixed order among
        // equals.
        sorted.Sort(static (one, other) => one.From != other.From ? one.From.CompareTo(other.From) : one.Collider.Number.CompareTo(other.Collider.Number));
        for (var i = 0; i < sorted.Count; i++)
        {
            var one = sorted[i];
            // The order by From lets the loop stop at the first that begins too late: for one from
            // 0 to 4, a neighbour at 3 is tested, and one at 5 ends the search.
            for (var j = i + 1; j < sorted.Count && sorted[j].From <= one.To; j++)
                if (one.IsTrigger || sorted[j].IsTrigger) Meet(one.Collider, sorted[j].Collider);
        }
    }

    void Meet(Collider one, Collider other)
    {
        // At least one of the two must be a trigger; the pairs with still colliders come here
        // unfiltered.
        if ((!one.trigger && !other.trigger) || !one.Body.Touches(other.Body)) return;
        var contact = new Contact(one, other);
        // A large still collider can be gathered from several cells, so the same pair may come
        // more than once.
        if (found.Add(contact.Key)) contacts.Add(contact);
    }

    readonly record struct Entry(Collider Collider, float From, float To, bool IsTrigger);

    readonly struct Contact(Collider one, Collider other)
    {
        /// <summary>
        /// The smaller number goes first, so a pair has one key whichever way round it was found.
        /// </summary>
        public readonly (int, int) Key = one.Number < other.Number ? (one.Number, other.Number) : (other.Number, one.Number);

        public void Tell(bool entered)
        {
            Tell(one, other, entered);
            Tell(other, one, entered);
        }

        static void Tell(Collider listener, Collider other, bool entered)
        {
            // An earlier listener may have destroyed it during the same round.
            if (!listener.IsAlive) return;
            var scripts = listener.Object.Scripts;
            for (var i = 0; i < scripts.Count; i++)
            {
                if (scripts[i] is not IContactListener wanting || !scripts[i].IsWorking) continue;
                try
                {
                    if (entered) wanting.Entered(other);
                    else wanting.Left(other);
                }
                catch (Exception exception)
                {
                    // The loop goes on, so one failing script doesn't keep the others from hearing
                    // of the contact.
                    Log.Exception(exception, $"{wanting.GetType().Name} of '{listener.Object.Path}' failed at a contact");
                }
            }
        }
    }
}
