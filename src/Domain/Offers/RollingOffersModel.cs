namespace Grellix.Domain;

/// <summary>One card of a chain.</summary>
public sealed class RollingOfferModel(Lifetime lifetime, RollingOfferDef def, RollingOfferData data) : Model<RollingOfferDef, RollingOfferData>(lifetime, def, data)
{
    public string Key => Def.key;
    public RollingOfferType Type => Def.type;
    public string? Linker => Def.linker;
    public List<DropDef> Drops => Def.drops;
    public string? StoreItem => Def.storeItem;
    public int PointsReward => Def.pointsReward;

    /// <summary>Its place among the cards, row by row. -1 until the chain was hung up.</summary>
    public int Place => Data.OfferVisualIndex.Value;
}

/// <summary>The cards of all chains.</summary>
public sealed class RollingOffersModel(
    Lifetime lifetime, Func<RollingOfferDef, RollingOfferData, RollingOfferModel> factory, LookupCollection<RollingOfferDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<RollingOfferDef, RollingOfferData, RollingOfferModel>(lifetime, factory, defs, gameData.RollingOffers.Lookup)
{
    public new List<RollingOfferModel> Values => base.Values;
}

public sealed class RollingOffersModule : KeyedModelModule<RollingOfferDef, RollingOfferData, RollingOfferModel, RollingOffersModel>;

/// <summary>The string on which the cards hang: through rows of two, the first from left to right, the next one back.</summary>
public static class RollingChain
{
    /// <summary>The places of so many cards along the string, numbered row by row: 0, 1, 3, 2, 4, 5 …</summary>
    public static int[] Path(int count)
    {
        var path = new int[count];
        for (var i = 0; i < count; i++) path[i] = i / 2 % 2 == 1 && (i ^ 1) < count ? i ^ 1 : i;
        return path;
    }

    /// <summary>Whether each place from 0 on has its card.</summary>
    public static bool IsHung(List<RollingOfferModel> cards)
    {
        for (var place = 0; place < cards.Count; place++)
            if (!cards.Exists(card => card.Place == place))
                return false;
        return true;
    }
}
