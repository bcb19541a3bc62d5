/*
 * Wakes, updates and disposes the world's systems, group by group in ascending order number.
 * Registering only makes a system findable; it runs once a group that holds it is added, and until
 * that group is removed. The three update phases share one loop, which commits the world after
 * each system so that the next one finds the filters up to date. What a system throws is caught,
 * logged and passed on to the listeners.
 */
namespace Grellix.Engine;

/// <summary>Which systems exist, and the groups of those that run.</summary>
sealed class SystemSchedule(World world)
{
    readonly Dictionary<Type, GameSystem> systems = [];
    (int Order, SystemGroup Group)[] groups = []; // replaced, never changed: an update under way keeps its own

    public event Action<string, Exception>? Failed;

    public IReadOnlyCollection<GameSystem> Systems => systems.Values;

    /// <summary>
    /// Keyed by the exact class: a second instance of it throws, and Find doesn't know a system by
    /// its base class.
    /// </summary>
    public void Register(GameSystem system) => systems.Add(system.GetType(), system);

    public GameSystem Find(Type systemClass) =>
        systems.GetValueOrDefault(systemClass) ?? throw new InvalidOperationException($"The world has no system {systemClass.Name}");

    public void Add(int order, SystemGroup group)
    {
        if (group.IsJoined) throw new InvalidOperationException("The group runs already");
        group.IsJoined = true;
        // Behind all groups with a lower or equal number: among 0, 10, 10, 20 a new 10 gets place
        // 3. If there is none, -1 + 1 gives place 0.
        var place = Array.FindLastIndex(groups, other => other.Order <= order) + 1;
        groups = [.. groups[..place], (order, group), .. groups[place..]];

        world.Commit();
        // A system listed twice wakes once. One that throws here stays in the group and is updated
        // all the same.
        foreach (var system in group.Systems.Distinct())
        {
            try
            {
                system.Join();
            }
            catch (Exception exception)
            {
                Report("Wake", system, exception);
            }

            world.Commit();
        }
    }

    public void Remove(SystemGroup group)
    {
        if (!group.IsJoined) return;
        // Cleared before the systems leave, so a Remove called from a Dispose returns at once.
        group.IsJoined = false;
        groups = [.. groups.Where(other => other.Group != group)];

        foreach (var system in group.Ordinary.Concat(group.Late).Concat(group.Cleanup).Distinct())
        {
            try
            {
                system.Leave();
            }
            catch (Exception exception)
            {
                Report("Dispose", system, exception);
            }
        }

        world.Commit();
    }

    public void RemoveAll()
    {
        // Highest number first. Remove replaces the array, which doesn't disturb this walk.
        foreach (var (_, group) in groups.Reverse()) Remove(group);
    }

    public void Update(float dt) => Run(dt, "Update", static group => group.Ordinary);

    public void UpdateLate(float dt) => Run(dt, "LateUpdate", static group => group.Late);

    public void UpdateCleanup(float dt) => Run(dt, "CleanupUpdate", static group => group.Cleanup);

    /// <summary>One that fails ends the phase for all later ones. They run again in the next frame.</summary>
    void Run(float dt, string phase, Func<SystemGroup, List<GameSystem>> systemsOf)
    {
        world.Commit();
        // A group added during this walk isn't in the array walked, so it has to wait for the next
        // phase.
        foreach (var (_, group) in groups)
        {
            foreach (var system in systemsOf(group))
            {
                // A system may have removed its own group or a later one, which this array still
                // holds.
                if (!group.IsJoined) break;
                if (!system.Enabled) continue;
                try
                {
                    system.Update(dt);
                }
                catch (Exception exception)
                {
                    Report(phase, system, exception);
                    return;
                }
                finally
                {
                    // Runs on the return above too, so what a failed system changed before it
                    // threw still reaches the filters.
                    world.Commit();
                }
            }
        }
    }

    void Report(string phase, GameSystem system, Exception exception)
    {
        Log.Exception(exception, $"{system.GetType().Name} failed ({phase})");
        Failed?.Invoke(phase, exception);
    }
}
