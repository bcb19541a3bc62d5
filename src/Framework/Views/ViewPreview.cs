using System.Globalization;
using Grellix.Engine.Templates;

namespace Grellix.Framework;

/// <summary>Shows a view alone, with its preview values, for those who draw templates.</summary>
public static class ViewPreview
{
    /// <summary>All view classes with the addresses of the templates made for them. Without any, the fallback draws the view.</summary>
    public static IReadOnlyList<(string View, string[] Templates)> All
    {
        get
        {
            var templates = Assets.Find(AssetKind.Interface.Label).Where(static address => address != "ui/styles")
                .Select(static address => (Address: address, Views: ViewTemplate.Find(address)?.Make().@for ?? [])).ToArray();
            return [.. ViewClasses.All.Select(type => (type.Name, templates.Where(template => template.Views.Contains(type.Name)).Select(static template => template.Address).ToArray()))];
        }
    }

    /// <summary>Shows one view until the lifetime ends.</summary>
    /// <param name="name">The address of a template, also without "ui/", or the name of a view class.</param>
    /// <param name="lifetime">How long.</param>
    /// <returns>False if there is neither.</returns>
    public static bool Show(string name, Lifetime lifetime)
    {
        var template = ViewTemplate.Find(name)?.Make() ?? ViewTemplate.Find($"ui/{name}")?.Make();
        if (template is null && All.FirstOrDefault(one => one.View == name) is { Templates: [var address, ..] }) template = ViewTemplate.Find(address)!.Make();
        if (template is { @for: [] })
        {
            var alone = new ElementLayer(0, lifetime);
            alone.Root.Add(template);
            template.Bind(new FrameSource(template), lifetime);
            return true;
        }

        if (ViewClasses.All.FirstOrDefault(type => type.Name == (template?.@for.FirstOrDefault() ?? name)) is not { } type) return false;

        var view = (AutoView)Activator.CreateInstance(type)!;
        template ??= FallbackTemplate.Make(view, null);
        var layer = new ElementLayer(0, lifetime);
        layer.Root.Add(template);
        var given = template.preview.Select(static one => one.Split('=', 2)).ToDictionary(static one => one[0].Trim(), static one => one[^1].Trim());
        foreach (var binding in view.GetViewVariableBindings())
        {
            if (given.TryGetValue(binding.Variable.Name, out var value)) binding.BindPreview(value);
            else binding.BindPreview();
        }

        Fill(template);
        template.Bind(view, lifetime);
        return true;
    }

    /// <summary>Marks the places of children.</summary>
    static void Fill(Element element)
    {
        if (element is Slot { children.Count: 0 } slot)
        {
            var mark = new Box();
            if (slot.width is null || slot.height is null) (mark.style, mark.width, mark.height) = (new StyleNames("groove"), 300, 110);
            mark.Add(new Text { text = slot.name, style = new StyleNames("small") });
            slot.Add(mark);
            return;
        }

        foreach (var child in element.children) Fill(child);
    }

    /// <summary>For a frame, which other templates take as their base: it has no view, only what its preview names.</summary>
    sealed class FrameSource(Element template) : IViewSource
    {
        public IReadOnlyList<ViewVariable> Variables { get; } = [.. template.preview.Select(static one => one.Split('=', 2)).Select(static one => Variable(one[0].Trim(), one[^1].Trim()))];

        public IReadOnlyList<ViewEvent> Events => [];

        static ViewVariable Variable(string name, string value) => int.TryParse(value, CultureInfo.InvariantCulture, out var number)
            ? new ViewVariableInteger(name) { Source = new Atom<int>(number) }
            : new ViewVariableText(name) { Source = new Atom<string?>(value) };
    }
}
