namespace Grellix.Domain;

/// <summary>One kind of mailbox message.</summary>
[DDEObject]
public sealed class MailDef
{
    [DDE("key")] public string key;
    /// <summary>Which paper and stamp its template chooses.</summary>
    [DDE("style")] public string style;
}
