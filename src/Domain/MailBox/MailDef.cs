namespace Grellix.Domain;

/// <summary>One kind of mailbox message.</summary>
[DDEObject]
public sealed class MailDef
{
    [DDE("key")] public string key;
    [DDE("style")] public string style;
}
