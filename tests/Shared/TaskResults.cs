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
}
