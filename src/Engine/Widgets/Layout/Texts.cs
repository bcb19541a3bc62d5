/*
 * Shows a text in one look. The state follows the widget and hands it to the element, which
 * refills its text block and asks for a new layout.
 */
using Grellix.Engine.Templates;

namespace Grellix.Engine;

/// <summary>A plain text, shown as it is.</summary>
public sealed record TextWidget(string Text) : Widget
{
    public float FontSize { get; set; } = 40;

    public Color Color { get; set; } = Color.White;

    protected internal override WidgetState MakeState() => new TextState();
}

sealed class TextState : LayoutState<TextWidget>
{
    /// <summary>
    /// Goes by the font size alone, not by the text: 40 gives 52.
    /// </summary>
    public override WidgetSize Size => WidgetSize.FixedHeight(Widget.FontSize * 1.3f);

    protected override Element MakeElement(ViewScope scope)
    {
        var element = new PlainText();
        scope.Follow(() => element.Take(Widget));
        return element;
    }
}

sealed class PlainText : Element
{
    readonly TextBlock block = new(new TextLook());

    public void Take(TextWidget widget)
    {
        block.Look = new TextLook { Size = widget.FontSize, Color = widget.Color, Outline = Color.Clear };
        block.Set(widget.Text);
        ChangeLayout();
    }

    /// <summary>
    /// Only the room's width limits the text; its height isn't considered.
    /// </summary>
    protected override System.Numerics.Vector2 MeasureContent(System.Numerics.Vector2 room) => block.Measure(room.X);

    protected override void OnPaint(Painter painter, SkiaSharp.SKRect box) => painter.Text(block, box);
}
