using Grellix.Engine.Desktop;
using Grellix.Playtest;

if (args is [GraphicsCheck.Option]) return GraphicsCheck.Run();
if (args is ["--view", .. var rest]) return ViewViewer.Run(rest.FirstOrDefault(), rest is [_, "--picture", var file] ? file : null);
return 0;
