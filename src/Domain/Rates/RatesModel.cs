namespace Grellix.Domain;

/// <summary>One request to rate the game: after so many minutes of play, and right after a sale.</summary>
public sealed class RateModel(Lifetime lifetime, RateDef def, RateData data, GameData gameData) : Model<RateDef, RateData>(lifetime, def, data)
{
    public string Key => Data.MyKey;

    /// <summary>Since the last showing, or the start.</summary>
    public bool SoldCargo { get; set; }

    public bool CanShow => !Data.Rated.Value && Data.ShowTimes.Value < Def.delay.Count && Def.delay[Data.ShowTimes.Value] <= gameData.Playtime.Minutes.Value;

    public bool NeedToShow => SoldCargo && CanShow;
}

public sealed class RatesModel(Lifetime lifetime, Func<RateDef, RateData, RateModel> factory, LookupCollection<RateDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<RateDef, RateData, RateModel>(lifetime, factory, defs, gameData.Rates.Lookup)
{
    public new List<RateModel> Values => base.Values;

    public void NoteSale()
    {
        foreach (var rate in Values)
            if (rate.CanShow) rate.SoldCargo = true;
    }
}

public sealed class RatesModule : KeyedModelModule<RateDef, RateData, RateModel, RatesModel>;
