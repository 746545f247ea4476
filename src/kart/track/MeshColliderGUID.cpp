/*
 * Registers the marker's four fields with its description, each under the name of its member, and
 * adds no behaviour of its own.
 */
#include "kart/track/MeshColliderGUID.h"

#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "engine/render/Mesh.h"

void MeshColliderGUID::Describe(Description<MeshColliderGUID>& d) {
    d.Field("guid", &MeshColliderGUID::guid);
    d.Field("collisionMesh", &MeshColliderGUID::collisionMesh);
    d.Field("isBox", &MeshColliderGUID::isBox);
    d.Field("boxCollider", &MeshColliderGUID::boxCollider);
}
