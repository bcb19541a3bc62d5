/*
 * Keeps a stack of open scopes for each thread, in which models must not be touched. The Enter
 * methods push a scope and disposing it pops one, so callers hold it in a using.
 * Model.EnsureAccessAllowed asks TryGetAccessException and throws what it gets.
 */
using System.Diagnostics.CodeAnalysis;

namespace Grellix.Framework;

/// <summary>Remembers when models aren't ready yet: while modules install and while another model is made.</summary>
public readonly struct ModelSafety : IDisposable
{
    [ThreadStatic] static Stack<ModelSafety>? stack;

    readonly ActionType type;
    readonly Type? constructedModelType;

    ModelSafety(ActionType type, Type? constructedModelType)
    {
        this.type = type;
        this.constructedModelType = constructedModelType;
        // The stack receives a copy of this struct, so both fields must be set before the push.
        Stack.Push(this);
    }

    public enum ActionType
    {
        ModulesInstallPhase,
        ModelCtor,
    }

    static Stack<ModelSafety> Stack => stack ??= [];

    public static ModelSafety EnterModulesInstallPhase() => new(ActionType.ModulesInstallPhase, null);

    public static ModelSafety EnterModelCtor(Type type) => new(ActionType.ModelCtor, type);

    /// <summary>Forgets all scopes that are open.</summary>
    public static void Setup() => Stack.Clear();

    public static bool TryGetAccessException(Model model, [NotNullWhen(true)] out ModelAccessNotAllowedException? error)
    {
        error = null;
        // The innermost scope alone words the error; with no scope open, access is allowed.
        if (!Stack.TryPeek(out var scope)) return false;

        var name = model.GetType().Name;
        error = new ModelAccessNotAllowedException(scope.type == ActionType.ModulesInstallPhase
            ? $"{name} cannot be accessed during modules install phase"
            : $"{name} cannot be accessed during execution of ctor of another model ({scope.constructedModelType?.Name})");
        return true;
    }

    /// <summary>
    /// Pops whatever is on top, so scopes must close in the reverse order of opening.
    /// </summary>
    public void Dispose() => Stack.TryPop(out _);
}

public sealed class ModelAccessNotAllowedException(string message) : Exception(message);
