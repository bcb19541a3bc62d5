namespace Grellix.Tests;

public static class TaskResults
{
    /// <summary>The result of a task that must have ended by now.</summary>
    public static T Done<T>(this Task<T> task) =>
        task.IsCompleted ? task.GetAwaiter().GetResult() : throw new InvalidOperationException("The task still runs");

    public static void Done(this Task task)
    {
        if (!task.IsCompleted) throw new InvalidOperationException("The task still runs");
        task.GetAwaiter().GetResult();
    }

    /// <summary>Turns frames until the task has ended.</summary>
    /// <returns>How many it took.</returns>
    public static int TurnFrames(this Task task, int most = 1000, double seconds = 1 / 60d)
    {
        for (var frames = 0; frames <= most; frames++)
        {
            if (task.IsCompleted)
            {
                task.GetAwaiter().GetResult();
                return frames;
            }

            Frame.Turn(seconds);
        }

        throw new TimeoutException($"The task still runs after {most} frames");
    }
}
