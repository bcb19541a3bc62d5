using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>Gives a template the line that says what the player can spend. It is empty where he pays with real money.</summary>
public sealed class PocketMoneyAdapter : ViewAdapter<string?>
{
    protected override ViewVariable<string?> MakeVariable(string name) => new ViewVariableText(name);

    protected override void Find(ViewBinder binder)
    {
    }

    protected override string? Adapt() =>
        App.Current.Container.TryGet<IStore>(out var store) && store.Balance is { } money ? string.Format(LocalizationService.Localize("STORE_POCKET_MONEY"), money) : "";
}
