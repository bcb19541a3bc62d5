using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>Lets the Key fly off that has skipped a film, and says how many are left.</summary>
public sealed class FilmKeySystem(World world, CurrenciesModel currencies) : GameSystem
{
    const float FlightSeconds = 0.9f, LineSeconds = 3;

    readonly EventStream<FilmSkippedEvent> skippedFilms = world.Events<FilmSkippedEvent>();

    public override void Update(float dt)
    {
        foreach (var skipped in skippedFilms)
        {
            CurrencyFeedbackUI.ShowAt(null, new Vector2(ScreenLayers.Size.X / 2, 0), FlightSeconds, 1, skipped.KeyCurrency);
            ProgramPanels.Tell(
                LocalizationService.Localize("FILM_SKIPPED"),
                string.Format(LocalizationService.Localize("FILM_KEYS_LEFT"), BigString.ToString(currencies.Get(skipped.KeyCurrency).Amount)),
                LineSeconds);
        }
    }
}

/// <summary>Gives a template the picture or the word for what the next film costs: to watch it, or a Key.</summary>
public sealed class FilmPriceAdapter : ViewAdapter<string?>
{
    public string film = "";
    public string key = "";

    protected override ViewVariable<string?> MakeVariable(string name) => new ViewVariableText(name);

    protected override void Find(ViewBinder binder)
    {
    }

    protected override string? Adapt() => App.Current.Container.TryGet<CurrenciesModel>(out var currencies) && currencies.CanSkipFilm() ? key : film;
}
