using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Numerics;
using System.Reflection;

namespace Grellix.Engine;

/// <summary>What an element can set on an object of its class. Made once; from then on setting a field is a plain call.</summary>
sealed class ContentClass
{
    static readonly ConcurrentDictionary<Type, ContentClass> known = new();
    static readonly ValueKind<Vector3> vectors = (ValueKind<Vector3>)Values.For(typeof(Vector3))!;

    /// <summary>The attributes of all objects that have a place.</summary>
    public static readonly ContentClass Objects = new(typeof(SceneObject),
        new ContentField<string>("name", static one => ((SceneObject)one).Name, static (one, value) => ((SceneObject)one).Name = value),
        new ContentField<Vector3>("at", static one => ((SceneObject)one).Transform.LocalPosition, static (one, value) => ((SceneObject)one).Transform.LocalPosition = value),
        new ContentField<Vector3>("turn", static one => Turns.ToDegrees(((SceneObject)one).Transform.LocalRotation),
            static (one, value) => ((SceneObject)one).Transform.LocalRotation = Turns.ToRotation(value)),
        new ContentField<Vector3>("scale", static one => ((SceneObject)one).Transform.LocalScale, static (one, value) => ((SceneObject)one).Transform.LocalScale = value, new ScaleKind()),
        new ContentField<string>("tag", static one => ((SceneObject)one).Tag, static (one, value) => ((SceneObject)one).Tag = value),
        new ContentField<string>("layer", static one => ((SceneObject)one).Layer, static (one, value) => ((SceneObject)one).Layer = value),
        new ContentField<bool>("still", static one => ((SceneObject)one).IsStill, static (one, value) => ((SceneObject)one).IsStill = value),
        new ContentField<bool>("active", static one => ((SceneObject)one).Active, static (one, value) => ((SceneObject)one).Active = value));

    /// <summary>An attribute of all scripts.</summary>
    public static readonly ContentField<bool> Enabled = new("enabled", static script => ((Script)script).Enabled, static (script, value) => ((Script)script).Enabled = value);

    readonly Dictionary<string, ContentField> fields = [];
    readonly Dictionary<string, (ContentField Field, Type Type)?> slots = [];

    ContentClass(Type type, params ReadOnlySpan<ContentField> own)
    {
        Type = type;
        Make = static () => throw new InvalidOperationException("Objects aren't made alone");
        foreach (var field in own) fields.Add(field.Name, field);
    }

    ContentClass(Type type)
    {
        Type = type;
        Make = () => Activator.CreateInstance(type, nonPublic: true)!;
        HasOwnObject = type.IsDefined(typeof(OwnObjectAttribute), true);
        IsOncePerObject = type.IsDefined(typeof(OncePerObjectAttribute), true);
        AddFields(type, []);
    }

    public Type Type { get; }

    public Func<object> Make { get; }

    public bool HasOwnObject { get; }

    public bool IsOncePerObject { get; }

    public bool ReadsElement => typeof(IReadsElement).IsAssignableFrom(Type);

    public IEnumerable<ContentField> Fields => fields.Values;

    /// <summary>Takes the attributes of another element, if the class has such a field.</summary>
    public ContentField<AttributeValue[]>? Held { get; private set; }

    /// <summary>The attribute that names this other element.</summary>
    public string HeldNameField { get; private set; } = "";

    public static ContentClass Of(Type type) => type == typeof(SceneObject) ? Objects : known.GetOrAdd(type, static type => new ContentClass(type));

    public ContentField? Find(string attribute) => fields.GetValueOrDefault(attribute);

    /// <summary>Where a child element belongs, and the class that it then is: a field of its name, else a list or a field that takes its class.</summary>
    public (ContentField Field, Type Type)? SlotOf(string element)
    {
        lock (slots)
        {
            if (!slots.TryGetValue(element, out var slot)) slots[element] = slot = FindSlot(element);
            return slot;
        }
    }

    (ContentField, Type)? FindSlot(string element)
    {
        if (fields.TryGetValue(element, out var named) && named.RecordType is { } own) return (named, own);

        foreach (var field in fields.Values)
            if (field is { IsList: true, RecordType: { } item } && ContentClasses.Find(element, item) is { } type) return (field, type);
        foreach (var field in fields.Values)
            if (field is { IsList: false, RecordType: { } single } && single.Name == element) return (field, single);
        return null;
    }

    void AddFields(Type type, FieldInfo[] path)
    {
        foreach (var info in type.GetFields(BindingFlags.Instance | BindingFlags.Public))
        {
            if (info.IsInitOnly) continue;

            FieldInfo[] whole = [.. path, info];
            if (info.IsDefined(typeof(PassOnAttribute)))
            {
                AddFields(info.FieldType, whole);
                continue;
            }

            var field = (ContentField)Activator.CreateInstance(typeof(ContentField<>).MakeGenericType(info.FieldType), [whole])!;
            if (info.GetCustomAttribute<AttributesOfAttribute>() is { } others) (Held, HeldNameField) = ((ContentField<AttributeValue[]>)field, others.NameField);
            else fields.TryAdd(field.Name, field);
        }
    }

    /// <summary>One number stands for all three.</summary>
    sealed class ScaleKind : ValueKind<Vector3>
    {
        public override Vector3 Read(string text) => text.Trim().Contains(' ') ? vectors.Read(text) : new Vector3(Values.Number(text));

        public override Vector3 Blend(Vector3 from, Vector3 to, float share) => vectors.Blend(from, to, share);
    }
}

/// <summary>One attribute of a class.</summary>
abstract class ContentField(string name, Type type, ValueKind? kind)
{
    public string Name { get; } = name;

    public Type Type { get; } = type;

    /// <summary>How its text is read. Nothing, if it names other elements.</summary>
    public ValueKind? Kind { get; } = kind;

    public bool IsList { get; } = kind is null && Values.ItemOf(type) is not null;

    /// <summary>What it refers to or consists of, one by one.</summary>
    public Type ItemType { get; } = kind is null && Values.ItemOf(type) is { } item ? item : type;

    /// <summary>The class of its child elements, if it takes any.</summary>
    public Type? RecordType { get; } = kind is null && IsRecord(Values.ItemOf(type) ?? type) ? Values.ItemOf(type) ?? type : null;

    /// <summary>Sets the value that a text gives.</summary>
    public abstract Setting ToValue(string text);

    /// <summary>Sets what was made from other elements.</summary>
    public abstract Setting ToMade(Source source);

    /// <summary>Sets what an object has now.</summary>
    public abstract Setting Keep(object from);

    /// <summary>Keeps the value for an animation.</summary>
    /// <param name="target">The element whose attribute this is.</param>
    /// <param name="text">The value.</param>
    /// <param name="original">What the element itself says, if anything.</param>
    public abstract HeldValue Hold(ElementPlan target, string text, string? original);

    static bool IsRecord(Type type) =>
        !type.IsInterface && !type.IsPrimitive && !typeof(Delegate).IsAssignableFrom(type) && type != typeof(object)
        && type != typeof(SceneObject) && type != typeof(Transform) && !typeof(Script).IsAssignableFrom(type);
}

sealed class ContentField<T> : ContentField
{
    /// <summary>Compiling takes as long as so many calls by reflection. Most fields are never set so often.</summary>
    const int CallsBeforeCompiling = 100;

    readonly FieldInfo[] path = [];
    Func<object, T>? get;
    Action<object, T>? set;
    int calls;

    public ContentField(string name, Func<object, T> get, Action<object, T> set, ValueKind<T>? kind = null) : base(name, typeof(T), kind ?? Values.For(typeof(T))) =>
        (this.get, this.set) = (get, set);

    /// <param name="path">The field, after those that pass it on.</param>
    public ContentField(FieldInfo[] path) : base(path[^1].Name, typeof(T), Values.For(typeof(T))) => this.path = path;

    public new ValueKind<T>? Kind => (ValueKind<T>?)base.Kind;

    public T Get(object target)
    {
        if (get is not null || ++calls > CallsBeforeCompiling) return (get ??= CompileGet())(target);

        var place = target;
        foreach (var field in path) place = field.GetValue(place)!;
        return (T)place;
    }

    public void Set(object target, T value)
    {
        if (set is not null || ++calls > CallsBeforeCompiling) (set ??= CompileSet())(target, value);
        else Set(target, path, value);
    }

    public override Setting ToValue(string text) => new ValueSetting<T>(this, text);

    public override Setting ToMade(Source source) => new MadeSetting<T>(this, source);

    public override Setting Keep(object from) => new KeptSetting<T>(this, Kind is { } kind && Get(from) is { } value ? kind.Copy(value) : Get(from));

    public override HeldValue Hold(ElementPlan target, string text, string? original) => new HeldValue<T>(this, target, text, original);

    /// <summary>A struct on the way comes as a copy, so it is put back.</summary>
    static void Set(object target, ReadOnlySpan<FieldInfo> path, T value)
    {
        if (path.Length == 1)
        {
            path[0].SetValue(target, value);
            return;
        }

        var holder = path[0].GetValue(target)!;
        Set(holder, path[1..], value);
        path[0].SetValue(target, holder);
    }

    Func<object, T> CompileGet()
    {
        var target = Expression.Parameter(typeof(object));
        return Expression.Lambda<Func<object, T>>(Place(target), target).Compile();
    }

    Action<object, T> CompileSet()
    {
        var target = Expression.Parameter(typeof(object));
        var value = Expression.Parameter(typeof(T));
        return Expression.Lambda<Action<object, T>>(Expression.Assign(Place(target), value), target, value).Compile();
    }

    Expression Place(Expression target)
    {
        var owner = path[0].DeclaringType!;
        Expression place = owner.IsValueType ? Expression.Unbox(target, owner) : Expression.Convert(target, owner);
        foreach (var field in path) place = Expression.Field(place, field);
        return place;
    }
}
