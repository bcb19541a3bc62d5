using System.Numerics;

namespace Grellix.Engine;

/// <summary>An object with all below it, as a content file describes it. Its address is the file's.</summary>
public sealed class Template
{
    Blueprint? blueprint;

    internal Template(string address) => Address = address;

    public string Address { get; }

    /// <summary>The template at an address. It is read when it is first needed.</summary>
    public static Template At(string address) => Assets.Load<Template>(address);

    /// <summary>The template at an address, or none if there is no such file or it is broken. Its mistakes are logged once.</summary>
    public static Template? Find(string? address) =>
        address is not null && Assets.Has(AssetKind.Templates, address) && At(address) is { IsBroken: false } template ? template : null;

    /// <summary>Makes an object that stands as the template says.</summary>
    public SceneObject Instantiate(Transform? parent = null) => Instantiation.Make(Blueprint, this, parent, null);

    /// <summary>Makes an object at this place in the world.</summary>
    public SceneObject Instantiate(Vector3 position, Quaternion rotation, Transform? parent = null) =>
        Instantiation.Make(Blueprint, this, parent, (position, rotation));

    public override string ToString() => Address;

    bool IsBroken => (blueprint ??= Blueprint.Read(AssetKind.Templates, Address)).Elements.Length == 0;

    Blueprint Blueprint => IsBroken ? throw new InvalidOperationException($"The template '{Address}' is broken") : blueprint!;
}

sealed class TemplateReader() : AssetReader<Template>(AssetKind.Templates)
{
    public override Template Read(string address, string path) => new(address);
}
