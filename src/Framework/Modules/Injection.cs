using System.Reflection;
using System.Reflection.Emit;

namespace Grellix.Framework;

/// <summary>What injection knows of a class: its one public constructor and the fields marked <c>Inject</c>.</summary>
static class Injection
{
    public static ConstructorInfo ConstructorOf(Type type) => type.GetConstructors() switch
    {
        [] => throw new InvalidOperationException($"Type '{type.FullName}' has not public constructor"),
        [var constructor] => constructor,
        _ => throw new InvalidOperationException($"Type '{type.FullName}' must contains a single public constructor"),
    };

    /// <summary>The class's own fields first, then those it inherits.</summary>
    public static IReadOnlyList<FieldInfo> FieldsOf(Type type)
    {
        const BindingFlags own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        List<FieldInfo>? marked = null;
        for (var at = type; at != typeof(object) && at is not null; at = at.BaseType)
            foreach (var field in at.GetFields(own))
                if (field.IsDefined(typeof(InjectAttribute), inherit: false))
                    (marked ??= []).Add(field);
        return (IReadOnlyList<FieldInfo>?)marked ?? [];
    }

    /// <summary>All that an object of the class needs.</summary>
    public static IEnumerable<Type> ServicesOf(Type type) =>
        [.. ConstructorOf(type).GetParameters().Select(parameter => parameter.ParameterType), .. FieldsOf(type).Select(field => field.FieldType)];

    /// <summary>Compiles a maker of objects, since the game makes them all the time.</summary>
    /// <param name="delegateType">A <c>Func</c>.</param>
    /// <param name="type">The class to make.</param>
    /// <param name="arguments">The constructor's arguments. A <see cref="InjectValuePlaceholder"/> stands for the maker's parameter of its type.</param>
    /// <param name="fields">The values of the marked fields.</param>
    public static Delegate CompileFactory(Type delegateType, Type type, object[] arguments, IReadOnlyList<(FieldInfo Field, object Value)> fields)
    {
        var signature = delegateType.GetMethod("Invoke")!;
        var values = new List<object>();
        Type[] given = [.. signature.GetParameters().Select(parameter => parameter.ParameterType)];
        var method = new DynamicMethod($"Make{type.Name}", signature.ReturnType, [typeof(object[]), .. given], type, skipVisibility: true);
        var code = method.GetILGenerator();

        var constructor = ConstructorOf(type);
        var parameters = constructor.GetParameters();
        for (var i = 0; i < parameters.Length; i++)
        {
            if (arguments[i] is InjectValuePlaceholder placeholder) code.Emit(OpCodes.Ldarg, Array.IndexOf(given, placeholder.ParameterType) + 1);
            else LoadValue(arguments[i], parameters[i].ParameterType);
        }

        code.Emit(OpCodes.Newobj, constructor);
        foreach (var (field, value) in fields)
        {
            code.Emit(OpCodes.Dup);
            LoadValue(value, field.FieldType);
            code.Emit(OpCodes.Stfld, field);
        }

        code.Emit(OpCodes.Ret);
        return method.CreateDelegate(delegateType, values.ToArray());

        void LoadValue(object value, Type asType)
        {
            code.Emit(OpCodes.Ldarg_0);
            code.Emit(OpCodes.Ldc_I4, values.Count);
            code.Emit(OpCodes.Ldelem_Ref);
            if (asType.IsValueType) code.Emit(OpCodes.Unbox_Any, asType); // a class needs no cast: its value was found by this type
            values.Add(value);
        }
    }
}

/// <summary>Stands for a constructor parameter whose value the caller gives.</summary>
sealed record InjectValuePlaceholder(Type ParameterType);
