namespace Grellix.Domain;

/// <summary>One cell of a board.</summary>
public sealed class DiscoOfferModel(Lifetime lifetime, DiscoOfferDef def, DiscoOfferData data) : Model<DiscoOfferDef, DiscoOfferData>(lifetime, def, data)
{
    public string Key => Def.key;
    public string? Linker => Def.linker;
    public List<DropDef> Drops => Def.drops;
    public List<CurrencyDropDef?> CurrencyDrops => Drops.FindAll(static drop => drop.type == "currency").ConvertAll(static drop => drop as CurrencyDropDef);
}

/// <summary>The cells of all boards. Tells the board on the page what it has to show.</summary>
public sealed class DiscoOffersModel(
    Lifetime lifetime, Func<DiscoOfferDef, DiscoOfferData, DiscoOfferModel> factory, LookupCollection<DiscoOfferDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<DiscoOfferDef, DiscoOfferData, DiscoOfferModel>(lifetime, factory, defs, gameData.DiscoOffers.Lookup)
{
    /// <summary>A cell was won: its place on the board, and what follows once it was shown.</summary>
    public event Action<int, Func<Task>>? OnDiscoOfferPurchased;

    /// <summary>All cells are dealt anew.</summary>
    public event Action? OnDiscoOfferReset;

    public new List<DiscoOfferModel> Values => base.Values;

    /// <summary>Without a board to show it on, what follows comes at once.</summary>
    public void PlayAnimation(int index, Func<Task> onAnimationFinished)
    {
        if (OnDiscoOfferPurchased is { } board) board(index % ContextualOfferModel.CellsOfBoard, onAnimationFinished);
        else onAnimationFinished().Forget();
    }

    public void PlayResetAnimation() => OnDiscoOfferReset?.Invoke();
}

public sealed class DiscoOffersModule : KeyedModelModule<DiscoOfferDef, DiscoOfferData, DiscoOfferModel, DiscoOffersModel>;
