/*
 * Checks how awaited work resumes on the thread that turns frames. Async local functions start
 * with Forget, suspend, and write into locals of the test, which the test body reads after turning
 * a frame by hand. Results may be set from other threads, but what follows an await runs inside
 * Frame.Turn, so an assertion placed before that turn sees nothing yet.
 */
namespace Grellix.Engine.Tests;

public class CompletionTests
{
    [Theory]
    [InlineData("result")]
    [InlineData("failure")]
    [InlineData("cancelled")]
    public void The_first_result_counts_and_wakes_all_in_the_task_step(string kind) => OwnThread.Run(() =>
    {
        // Waking must not depend on game time, so the scale stays at zero throughout.
        TimeScale.Pause("test");
        var completion = new Completion<int>();
        var seen = new List<string>();
        Play().Forget();
        Play().Forget();

        Assert.True(kind switch
        {
            "result" => completion.TrySetResult(7),
            "failure" => completion.TrySetException(new InvalidOperationException("failure")),
            _ => completion.TrySetCanceled(),
        });
        // The losing 8 must not reach the waiters: it would be recorded as "wrong".
        Assert.False(completion.TrySetResult(8));
        // Completing only queues the waiters; if they ran inline, both entries would be here
        // already.
        Assert.Empty(seen);
        Frame.Turn(0.1);
        Assert.Equal([kind, kind], seen);

        Play().Forget(); // what is over costs no frame
        Assert.Equal(3, seen.Count);

        async Task Play()
        {
            try
            {
                seen.Add(await completion == 7 ? "result" : "wrong");
            }
            catch (OperationCanceledException)
            {
                seen.Add("cancelled");
            }
            catch (InvalidOperationException exception)
            {
                seen.Add(exception.Message);
            }
        }
    });

    [Fact]
    public void Four_threads_complete_and_all_goes_on_in_the_main_thread() => OwnThread.Run(() =>
    {
        var main = Environment.CurrentManagedThreadId;
        var completions = Enumerable.Range(0, 4000).Select(_ => new Completion<int>()).ToList();
        var sum = 0;
        foreach (var completion in completions) Add(completion).Forget();
        // Each thread takes every fourth index from its own start (1, 5, 9 and so on), so no
        // completion is set twice.
        var work = Enumerable.Range(0, 4).Select(thread => Task.Run(() =>
        {
            for (var i = thread; i < completions.Count; i += 4) completions[i].TrySetResult(i);
        })).ToArray();
        while (!work.All(task => task.IsCompleted)) Frame.Turn(0);
        // Completions set after the last turn of the loop are still waiting for a frame.
        Frame.Turn(0);
        Assert.Equal(Enumerable.Range(0, 4000).Sum(), sum);

        async Task Add(Completion<int> completion)
        {
            var value = await completion;
            // The sum has no lock; a value resumed on another thread is left out and makes the
            // total fall short.
            if (Environment.CurrentManagedThreadId == main) sum += value;
        }
    });

    [Fact]
    public void Work_of_other_threads_goes_on_in_the_main_thread() => OwnThread.Run(() =>
    {
        var (main, after) = (Environment.CurrentManagedThreadId, 0);
        Play().Forget();
        // Zero means not resumed yet; the limit of 1000 turns makes a lost continuation fail
        // instead of hang.
        for (var i = 0; i < 1000 && after == 0; i++)
        {
            Thread.Sleep(1);
            Frame.Turn(0);
        }

        Assert.Equal(main, after);

        async Task Play()
        {
            await Task.Run(() => Thread.Sleep(5));
            after = Environment.CurrentManagedThreadId;
        }
    });

    [Fact]
    public void A_failure_that_nobody_awaits_is_logged_once() => OwnThread.Run(() =>
    {
        using var errors = new LoggedErrors();
        // Task, ValueTask and async void must each report one failure, so a count above 3 would
        // mean double logging.
        Fail().Forget();
        new ValueTask(Fail()).Forget();
        FailAlone();
        Frame.Turn(0.1);
        Assert.Equal(3, errors.All.Count(message => message.Contains("lost")));

        static async Task Fail()
        {
            await Wait.NextFrame();
            throw new InvalidOperationException("lost");
        }

        static async void FailAlone() => await Fail();
    });

    [Fact]
    public void Tasks_that_wake_each_other_without_end_leave_the_frame_its_turn() => OwnThread.Run(() =>
    {
        var rounds = 0;
        using var source = new CancellationTokenSource();
        Spin().Forget();
        Frame.Turn(0.1);
        // The first round runs inside Spin's call and at least one more in the turn; without a
        // limit per frame, Turn would never return.
        Assert.InRange(rounds, 2, 1000);
        source.Cancel();
        Frame.Turn(0.1);

        async Task Spin()
        {
            while (!source.IsCancellationRequested)
            {
                rounds++;
                await Task.Yield();
            }
        }
    });
}
