// What the game's pipeline tells every shader beside the light, the air and the places behind pixels: for authors to choose from.

global vec4 _Time;                           // (t / 20, t, 2t, 3t)
global vec4 _SinTime;                        // of t / 8, t / 4, t / 2, t
global vec4 _CosTime;
global vec4 _DeltaTime;                      // of the last frame, 1 / that; the same smoothed
global vec4 _TimeParameters;                 // t, its sine and cosine

global vec4 _WorldSpaceCameraPos;
global mat4 _WorldToCamera;                  // it looks along +z here
global mat4 _CameraToWorld;
global vec4 _ProjectionParams;               // 1, near, far, 1 / far
global vec4 _OrthoParams;                    // half the width and height; w: 1 without perspective
global vec4 _ScreenParams;                   // pixels that the camera fills, 1 + 1 / those
global vec4 _ScaledScreenParams;             // the same of what is really drawn

global sampler2D _CameraOpaqueTexture = black;       // the colours before see-through things, for cameras that copy them
global vec4 _GlossyEnvironmentColor;                 // what shiny things mirror
global vec4 _SubtractiveShadowColor;

global vec4 _MainLightShadowParams;                  // strength, whether soft
global vec4 _MainLightShadowmapSize;                 // 1 / width, 1 / height of a square, width, height
global mat4 _MainLightWorldToShadow[5];              // to the whole map, for each square
global vec4 _CascadeShadowSplitSpheres0;             // what the squares are for: middle and radius
global vec4 _CascadeShadowSplitSpheres1;
global vec4 _CascadeShadowSplitSpheres2;
global vec4 _CascadeShadowSplitSpheres3;
global vec4 _CascadeShadowSplitSphereRadii;          // squared
global vec4 _ShadowFadeCenterAndDistance;
global vec4 _ShadowLightDir;                         // where the scene's light looks
global mat4 _WorldToCharacterLight;                  // to the hero's square
global vec4 _CharacterShadowMapSize;

global vec4 _AdditionalLightsCount;                  // the most for one object
global vec4 _AdditionalLightsOcclusionProbes[32];    // which channel of baked shadows belongs to a lamp

global vec4 _MainPlayerPosition;
global vec4 _HeroSight;                              // where the picture opens before the hero: pixels of the middle, 1 / half the width, 1 / the distance at which it ends
global float _MoveAtten;                             // 1 when the hero moves, and 0 half a second after
global vec4 _PlayerEffect;                           // where the followed one took his last step, and when
global vec4 _PlayerTrail[5];
