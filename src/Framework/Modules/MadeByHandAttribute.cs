namespace Grellix.Framework;

/// <summary>On a class: no scan finds it. Who needs it makes it, as tests do with handlers that fail.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class MadeByHandAttribute : Attribute;
