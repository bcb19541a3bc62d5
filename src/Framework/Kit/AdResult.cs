namespace Grellix.Framework;

/// <summary>How showing an advert ended: watched, cancelled or not available.</summary>
public abstract record AdResult
{
    private protected AdResult()
    {
    }

    public static AdResult Completed(string adNetwork, string adUnitId) => new AdCompleted(adNetwork, adUnitId);

    public static AdResult Canceled(string adNetwork) => new AdCanceled(adNetwork);

    /// <param name="message">"NO_FILL", "NOT_ELIGIBLE", "DISABLED" or "error".</param>
    public static AdResult NotAvailable(string message) => new AdNotAvailable(message);
}

public sealed record AdCompleted(string AdNetwork, string ADUnitId) : AdResult;

public sealed record AdCanceled(string AdNetwork) : AdResult;

public sealed record AdNotAvailable(string Message) : AdResult;
