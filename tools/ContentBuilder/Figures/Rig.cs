using System.Xml.Linq;
using Engine;

namespace ContentBuilder;

/// <summary>The tree of a figure's joints.</summary>
public sealed class Rig
{
    readonly List<Joint> joints = [new("", null)];

    /// <summary>All joints, parents before children.</summary>
    public IReadOnlyList<Joint> Joints => joints;
    public Joint Root => joints[0];

    public Joint? Find(string name) => joints.Find(joint => joint.Name == name || joint.Alias == name);

    /// <summary>Returns the joint that an attribute names; the root when there is no such attribute.</summary>
    public Joint Named(XElement e, string attribute) =>
        Find(e.Text(attribute, "")) ?? throw e.Fault($"no joint \"{e.Text(attribute, "")}\"");

    /// <summary>Adds the joints below an element. A joint that exists already is moved, as a broad figure moves its shoulders.</summary>
    public void Read(XElement list)
    {
        foreach (var e in list.Elements("joint"))
        {
            e.Allow("name", "alias", "in", "at", "rot", "scale", "bend", "carries");
            var joint = Find(e.Required("name"));
            if (joint == null)
            {
                joint = new Joint(e.Required("name"), Named(e, "in"))
                {
                    Alias = e.Attribute("alias")?.Value,
                    Bend = e.Vector("bend"),
                    Carries = e.Flag("carries"),
                };
                joints.Add(joint);
            }
            joint.Rest = new(e.Vector("at", joint.Rest.Position), Rotations.Euler(e.Vector("rot")), e.Number("scale", 1));
        }
    }
}
