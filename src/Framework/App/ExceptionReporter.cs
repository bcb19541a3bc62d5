namespace Grellix.Framework;

/// <summary>Tells the analytics about failures of systems and flows: the first ten at once, the others ever more rarely.</summary>
sealed class ExceptionReporter(App app)
{
    int instantExceptions = 10;
    double lastExceptionTime, exceptionDelay = 1;

    /// <param name="kind">What failed: "Update", "LateUpdate", "Flow" …</param>
    /// <param name="exception">How it failed.</param>
    public void OnException(string kind, Exception exception)
    {
        if (instantExceptions > 0) instantExceptions--;
        else if (Clock.RealTime - lastExceptionTime < exceptionDelay) return;
        else exceptionDelay *= 2;

        lastExceptionTime = Clock.RealTime;
        if (app.Container.TryGet<IAnalytics>(out var analytics)) analytics.Send("game_exception", GetArgs(kind, exception));
    }

    static AnalyticsArg[] GetArgs(string kind, Exception exception)
    {
        var lastLines = (exception.StackTrace ?? "").Split('\n').TakeLast(10);
        return
        [
            new("type", kind),
            new("message", exception.Message),
            .. lastLines.Select(static (line, number) => new AnalyticsArg($"exception{number}", line[..Math.Min(line.Length, 100)])),
        ];
    }
}
