/*
 * Holds the mesh that the object's renderer or MeshJoiner reads.
 */
namespace Engine;

public sealed class MeshFilter : Component
{
    [Authored]
    public Mesh? Mesh { get; set; }
}
