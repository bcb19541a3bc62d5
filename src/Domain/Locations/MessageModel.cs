namespace Grellix.Domain;

/// <summary>What is written over the world while the camera shows something in it. Not saved.</summary>
public sealed class MessageModel(Lifetime lifetime) : Model(lifetime)
{
    readonly Atom<string?> messageKey = new(lifetime, null);
    readonly Atom<string> about = new(lifetime, "");
    readonly Atom<string> reason = new(lifetime, "");
    readonly Atom<string?> lockedConstruction = new(lifetime, null);
    readonly Atom<int> maxCharacterVisible = new(lifetime, 0);

    /// <summary>What is named in it.</summary>
    public string About { get => about.Value; set => about.Value = value; }

    /// <summary>What it is good for, in words, if that isn't plain.</summary>
    public string Reason { get => reason.Value; set => reason.Value = value; }

    public string? MessageKey { get => messageKey.Value; set => messageKey.Value = value; }

    /// <summary>A building that the message is about, if it can't be built yet.</summary>
    public string? LockedConstruction { get => lockedConstruction.Value; set => lockedConstruction.Value = value; }

    /// <summary>For texts that appear letter by letter.</summary>
    public int MaxCharacterVisible { get => maxCharacterVisible.Value; set => maxCharacterVisible.Value = value; }
}

public sealed class MessageModule : ScriptableModule
{
    public override void Setup(ModuleSetup module) => module.Provides<MessageModel>();

    public override Task Install(Resolver resolver) => resolver.Register<MessageModel>().ToAsync<MessageModel>();
}
