using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>The board of a wheel. A light jumps over the prizes that are left, ever slower, and stops at the one that is won.</summary>
public sealed class DiscoOfferAnimationController : ViewPart
{
    const float RunSeconds = 3, WinSeconds = 0.5f;
    const int Laps = 3;

    /// <summary>The light jumps faster at first than anybody could tell apart.</summary>
    const float LeastSecondsBetweenKnocks = 1 / 15f;

    /// <summary>The cells, round the wheel.</summary>
    public List<Element> itemVisuals = [];

    /// <summary>Turns. Its number "speed" says how fast.</summary>
    public Element? wheel;

    /// <summary>How fast it turns while the light runs.</summary>
    public float runSpeed = 9;

    /// <summary>How long it takes to deal all cells anew.</summary>
    public float resetSpeed = 3;

    /// <summary>Shows what the model tells, until the lifetime ends.</summary>
    internal void Follow(DiscoOffersModel offers, Element around, Lifetime lifetime)
    {
        var run = new BoardRun(this, around, lifetime, World.Default.Get<ISoundEffectService>());
        offers.OnDiscoOfferPurchased += run.PlayEffect;
        offers.OnDiscoOfferReset += run.PlayReset;
        lifetime.Register(() =>
        {
            offers.OnDiscoOfferPurchased -= run.PlayEffect;
            offers.OnDiscoOfferReset -= run.PlayReset;
        });
    }

    protected override void Bind(Element around, ViewBinder binder)
    {
    }

    /// <summary>The cells over which the light jumps: some laps from a first one on, then on to its goal.</summary>
    internal static List<int> StepsTo(int target, List<int> left, int start)
    {
        var first = Math.Max(left.FindIndex(cell => cell >= start), 0);
        List<int> steps = [.. Enumerable.Range(0, Laps * left.Count).Select(step => left[(first + step) % left.Count])];
        do steps.Add(left[(first + steps.Count) % left.Count]);
        while (steps[^1] != target);
        return steps;
    }

    sealed class BoardRun(DiscoOfferAnimationController board, Element around, Lifetime lifetime, ISoundEffectService sounds)
    {
        public void PlayEffect(int targetIndex, Func<Task> onAnimationComplete) => Run(targetIndex, onAnimationComplete).Forget();

        public void PlayReset() => Reset().Forget();

        /// <summary>It always tells its end, or nobody could spin again.</summary>
        async Task Run(int target, Func<Task> onEnd)
        {
            List<int> left = [.. Enumerable.Range(0, board.itemVisuals.Count).Where(cell => !IsClaimed(board.itemVisuals[cell]))];
            if (left.Contains(target)) await Jump(StepsTo(target, left, Chance.Whole(0, board.itemVisuals.Count)));
            else Log.Warning("Target index is not in the unclaimed list.");
            if (!lifetime.IsEnded) await onEnd();
        }

        async Task Jump(List<int> steps)
        {
            around.SetTrigger("Spin");
            board.wheel?.SetNumber("speed", board.runSpeed);
            sounds.PlayOneShot(SoundKeys.WheelNeedle);
            var (start, passed, knocked) = (Clock.UnscaledTime, 0f, -1f);
            var lengths = SlowingWheel.CalculateTimeValues(RunSeconds, steps.Count - 1);
            for (var step = 0; step < steps.Count; step++)
            {
                board.itemVisuals[steps[step]].SetTrigger("Highlight");
                if (passed - knocked >= LeastSecondsBetweenKnocks)
                {
                    knocked = passed;
                    sounds.PlayOneShot(SoundKeys.WheelKnock);
                }

                passed += lengths[step];
                while (Clock.UnscaledTime < start + passed)
                {
                    await Wait.NextFrame();
                    if (lifetime.IsEnded) return;
                }
            }

            board.wheel?.SetNumber("speed", 1);
            var won = board.itemVisuals[steps[^1]];
            var isJackpot = won.Find("Jackpot") is { IsShown: true };
            won.SetTrigger("ConfirmSelection");
            around.SetTrigger(isJackpot ? "Jackpot" : "Win");
            sounds.PlayOneShot(isJackpot ? SoundKeys.WheelJackpot : SoundKeys.WheelWin);
            await Wait.UnscaledSeconds(isJackpot ? 3 * WinSeconds : WinSeconds);
        }

        async Task Reset()
        {
            board.wheel?.SetNumber("speed", board.runSpeed);
            foreach (var cell in board.itemVisuals) cell.SetTrigger("FullOfferClaimed");
            sounds.PlayOneShot(SoundKeys.WheelDeal);
            foreach (var cell in board.itemVisuals)
            {
                await Wait.UnscaledSeconds(board.resetSpeed / board.itemVisuals.Count);
                if (lifetime.IsEnded) return;
                cell.SetTrigger("FullOfferReset");
            }

            board.wheel?.SetNumber("speed", 1);
        }

        static bool IsClaimed(Element cell) => cell.Find("Claimed") is { IsShown: true };
    }
}

static partial class SoundKeys
{
    public const string WheelNeedle = "Wheel_Needle", WheelKnock = "Wheel_Knock", WheelWin = "Wheel_Win", WheelJackpot = "Wheel_Jackpot", WheelDeal = "Wheel_Deal";
}
