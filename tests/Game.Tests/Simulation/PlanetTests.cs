namespace Grellix.Game.Tests;

public class PlanetTests
{
    [Fact]
    public void Scratch() => WholeGame.Play(
    [
        game =>
        {
            var lines = new List<string>();
            var player = new PlanetPlayer(game) { Skill = Environment.GetEnvironmentVariable("SKILL") ?? "usual" };
            lines.Add(player.Play(int.Parse(Environment.GetEnvironmentVariable("PLANET") ?? "0")));
            for (var i = 0; i < 240; i++) Frame.Turn(1 / 60d);
            var world = World.Default;
            var heroes = game.Get<HeroesModel>();
            lines.Add($"top {game.App.FlowContext.RootNavigator.Top.Name}, at {heroes.LocationPlayer.Position}, speed {TimeScale.Value}, money {game.Get<CurrenciesModel>().Get("Money").Amount}, tickets {game.Get<CurrenciesModel>().Get("Event_MinigameTicket").Amount}, metal {game.Get<CurrenciesModel>().Get("Metall1").Amount}, left {string.Join(" ", heroes.MinigamePlayer.CurrentCurrencies.Keys)}");
            lines.AddRange(game.Warnings);
            File.AppendAllLines("/tmp/stars/scratch.txt", lines);
        },
    ], content: "", beginning: PlanetPlayer.Beginning(won: int.Parse(Environment.GetEnvironmentVariable("PLANET") ?? "0")), seed: int.Parse(Environment.GetEnvironmentVariable("SEED") ?? "1"));
}
