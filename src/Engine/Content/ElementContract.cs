namespace Grellix.Engine;

// How a class receives what its element in a content file says. An element is the class of that name; its attributes
// set the public fields by their exact names. Beyond plain values (see Values) a field can hold:
//   - a SceneObject, a Transform or a script: named in the file, by path where the name occurs twice, or "this";
//   - a Template: by address;
//   - arrays and lists of all these, with ";" between;
//   - a class or struct of public fields, or an array or list of such: a child element each. It is called as the class,
//     or as the field.
// The rest is said by the following.

/// <summary>The element stands for an object of its own that carries the script: it has a place, and objects and scripts in it.</summary>
/// <remarks>Such an element also takes the attributes of objects: name, at, turn, scale, active, tag, layer, still.</remarks>
[AttributeUsage(AttributeTargets.Class)]
public sealed class OwnObjectAttribute : Attribute;

/// <summary>An object has at most one script of the class. So the element in a file that has a base changes the base's own.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class OncePerObjectAttribute : Attribute;

/// <summary>Attributes and child elements that the class doesn't know belong to the value of this field.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class PassOnAttribute : Attribute;

/// <summary>
/// On an array of <see cref="AttributeValue"/>: attributes that the class doesn't know are those of another element, and are held for it.
/// </summary>
/// <param name="nameField">The field with the other element's name. While it is empty, it is the object around.</param>
[AttributeUsage(AttributeTargets.Field)]
public sealed class AttributesOfAttribute(string nameField) : Attribute
{
    public string NameField { get; } = nameField;
}

/// <summary>For a class whose element says more than public fields can hold.</summary>
public interface IReadsElement
{
    /// <summary>Called once when the file is read, on an object made for this alone. What it returns is handed to each instance.</summary>
    object? Read(ElementReader element);

    /// <summary>Called for each instance. Scripts are called before any field is set, in the order of the file.</summary>
    void Take(object? read);
}
