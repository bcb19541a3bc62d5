using System.Runtime.ExceptionServices;

namespace Grellix.Engine.Tests;

/// <summary>Runs a test on a new main thread, so that nothing of other tests is left on it.</summary>
public static class OwnThread
{
    public static void Run(Action test)
    {
        Exception? failure = null;
        var thread = new Thread(() =>
        {
            using var taken = Frame.TakeThread();
            try
            {
                test();
            }
            catch (Exception exception)
            {
                failure = exception;
            }
        });
        thread.Start();
        thread.Join();
        if (failure is not null) ExceptionDispatchInfo.Throw(failure);
    }
}
