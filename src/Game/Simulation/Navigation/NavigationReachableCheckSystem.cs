/*
 * Searches a path over the ground for each question about reachability and leaves the result as a
 * marker on the entity in question. Every update first drops the markers whose time is up and then
 * goes through the questions, so an entity can be searched for again once its old result has run
 * out. A search without a usable end leaves a short-lived marker of its own, which holds back
 * similar questions.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Answers whether points can be reached, and keeps each answer for a while: finding out is dear.</summary>
public sealed class NavigationReachableCheckSystem(World world) : GameSystem
{
    const float PauseAfterNothing = 0.5f, NoticeableMove = 2;

    readonly Filter answered = world.Filter.With<NavigationReachableMarker>().Build();
    readonly Filter unanswered = world.Filter.With<UnansweredMarker>().Build();
    readonly EventStream<NavigationReachableCheckRequestedEvent> questions = world.Events<NavigationReachableCheckRequestedEvent>();
    readonly GroundPath path = new();

    /// <summary>A question that found no answer isn't searched again at once, unless an end has moved.</summary>
    struct UnansweredMarker
    {
        public Vector3 from, to;
        public double until;
    }

    public override void Update(float dt)
    {
        foreach (var entity in answered)
            if (entity.Get<NavigationReachableMarker>().disposeTime < Clock.Time) entity.Remove<NavigationReachableMarker>();
        foreach (var entity in unanswered)
            if (entity.Get<UnansweredMarker>().until < Clock.Time) entity.Remove<UnansweredMarker>();

        // An answer that is still kept blocks further questions for its entity even if their ends
        // differ. Only after a failed search are the ends compared.
        foreach (var question in questions)
            if (question.checkEntity.IsAlive && !question.checkEntity.Has<NavigationReachableMarker>() && !WasAskedInVain(question)) Answer(question);
    }

    public override void Dispose()
    {
        foreach (var entity in answered) entity.Remove<NavigationReachableMarker>();
        foreach (var entity in unanswered) entity.Remove<UnansweredMarker>();
    }

    /// <summary>
    /// Both ends must lie within 2 of the last ones: a start moved by 1.5 is held back, an end
    /// moved by 3 is searched again before the half second is over.
    /// </summary>
    static bool WasAskedInVain(NavigationReachableCheckRequestedEvent question) =>
        question.checkEntity.TryGet<UnansweredMarker>(out var last)
        && Vector3.Distance(last.from, question.from) <= NoticeableMove && Vector3.Distance(last.to, question.to) <= NoticeableMove;

    void Answer(NavigationReachableCheckRequestedEvent question)
    {
        var entity = question.checkEntity;
        // A path that stops about 2.24 (the root of 5) or more from the wanted point counts as no
        // answer, not as unreachable.
        if (world.Ground.Path(question.from, question.to, path) && Vector3.DistanceSquared(question.to, path.Corners[^1]) < 5)
        {
            entity.Set(new NavigationReachableMarker
            {
                isReachable = path.Status == PathStatus.Complete,
                disposeTime = (float)Clock.Time + question.disposeTime,
                from = question.from,
                to = question.to,
            });
        }
        else
        {
            entity.Set(new UnansweredMarker { from = question.from, to = question.to, until = Clock.Time + PauseAfterNothing });
        }
    }
}
