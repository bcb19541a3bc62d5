namespace Grellix.Domain;

/// <summary>One kind of mailbox message.</summary>
[DDEObject]
public sealed class MailDef
{
    [DDE("key")] public string key;
    /// <summary>Who writes: names the paper, the stamp and the sender's name.</summary>
    [DDE("style")] public string style;
}
