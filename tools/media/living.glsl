#version 300 es
precision highp float;
// One picture in motion. Everything returns to its beginning when phase goes from 0 to 1.
uniform sampler2D picture;
uniform vec2 size;
uniform float phase;
// centre of the near thing and how far it reaches; what lies lower is nearer by `floorNear`
uniform vec3 near;
uniform float floorNear;
// how far the view moves, how far it goes in
uniform vec2 drift;
uniform float closer;
// waves: height of the surface (0 none, 1 everything), strength
uniform vec2 waves;
// light that passes over the picture; flicker of bright parts
uniform float sweep, flicker;
// particles: amount, size, fall (negative rises), sway; their colour
uniform vec4 motes;
uniform vec3 tint;
// steam above a point: x, y, width, strength
uniform vec4 steam;
out vec4 colour;

const float TURN = 6.2831853;

float hash(vec2 p) {
  p = fract(p * vec2(123.34, 456.21));
  p += dot(p, p + 45.32);
  return fract(p.x * p.y);
}

float noise(vec2 p) {
  vec2 i = floor(p), f = fract(p);
  f = f * f * (3. - 2. * f);
  return mix(mix(hash(i), hash(i + vec2(1, 0)), f.x), mix(hash(i + vec2(0, 1)), hash(i + vec2(1, 1)), f.x), f.y);
}

// A layer of soft dots that wraps around after one loop.
float dots(vec2 p, float scale, float seed) {
  vec2 q = p * scale;
  q.y += floor(motes.z * scale * .5 + .5) * phase * (motes.z == 0. ? 0. : 1.);
  q.x += motes.w * sin(TURN * phase + seed + p.y * 3.);
  float sum = 0.;
  for (int y = -1; y <= 1; y++) for (int x = -1; x <= 1; x++) {
    vec2 cell = floor(q) + vec2(x, y);
    // Rows repeat after as many as pass in one loop, so that the end meets the beginning.
    float rows = max(1., abs(floor(motes.z * scale * .5 + .5)));
    vec2 id = vec2(cell.x, motes.z == 0. ? cell.y : mod(cell.y, rows)) + seed * 17.;
    float chance = hash(id);
    if (chance > motes.x) continue;
    vec2 at = cell + .2 + .6 * vec2(hash(id + 3.1), hash(id + 7.7));
    at += .12 * vec2(sin(TURN * (phase + chance * 9.)), cos(TURN * (phase + chance * 5.)));
    float radius = motes.y * (.4 + .9 * hash(id + 1.3));
    float glow = .65 + .35 * sin(TURN * (2. * phase + chance * 11.));
    sum += glow * smoothstep(radius, 0., length(q - at));
  }
  return sum;
}

void main() {
  vec2 uv = gl_FragCoord.xy / size;
  float aspect = size.x / size.y;
  vec2 way = vec2(sin(TURN * phase), .6 * sin(TURN * phase + 1.2));

  float depth = smoothstep(near.z, 0., length((uv - near.xy) * vec2(aspect, 1.))) + floorNear * (1. - uv.y);
  float zoom = 1.02 + drift.x * 1.3 + closer * (.5 - .5 * cos(TURN * phase));
  vec2 p = (uv - .5) / zoom + .5;
  p += way * drift * (depth - .35);

  float wet = smoothstep(waves.x + .02, waves.x - .06, uv.y) + step(1., waves.x);
  float far = waves.x < 1. ? mix(40., 14., clamp(1. - uv.y, 0., 1.)) : 4.;
  p.x += min(wet, 1.) * waves.y * sin(uv.y * far * 3. + TURN * 3. * phase + 2. * sin(uv.x * 5.));
  p.y += min(wet, 1.) * waves.y * .6 * sin(uv.x * far + TURN * 2. * phase);

  vec3 c = texture(picture, p).rgb;
  float light = dot(c, vec3(.3, .59, .11));
  c *= 1. + flicker * smoothstep(.18, .7, light) * (noise(uv * vec2(aspect, 1.) * 7. + 2.5 * vec2(cos(TURN * phase), sin(TURN * phase))) - .4) * 2.;
  float band = uv.x * aspect + uv.y * .6 - (phase * 2.2 - .3) * (aspect + .6);
  c *= 1. + sweep * exp(-band * band * 7.) * smoothstep(0., .15, phase) * smoothstep(1., .85, phase);

  if (steam.w > 0.) {
    vec2 s = (uv - steam.xy) * vec2(aspect, 1.);
    float rise = clamp(s.y / .5, 0., 1.);
    float cloud = 0.;
    // Two columns half a loop apart: each fades out before it starts over.
    for (int i = 0; i < 2; i++) {
      float t = fract(phase * 2. + .5 * float(i));
      vec2 q = vec2(s.x * 6. + .6 * sin(s.y * 9. - t * 4.), s.y * 4. - t * 3.) + float(i) * 9.;
      cloud += (noise(q) * .6 + noise(q * 2.3) * .4) * sin(3.14159 * t);
    }
    float wide = steam.z * (.5 + rise);
    cloud *= smoothstep(wide, 0., abs(s.x + .05 * sin(s.y * 8. + TURN * phase))) * smoothstep(0., .12, s.y) * (1. - rise);
    c = mix(c, vec3(1), clamp(cloud * steam.w, 0., .7));
  }
  if (motes.x > 0.) {
    vec2 q = uv * vec2(aspect, 1.);
    c += tint * (dots(q, 9., 1.) * .7 + dots(q, 5., 2.) * .55);
  }
  c = clamp(c, 0., 1.);
  colour = vec4(mix(c * 12.92, 1.055 * pow(c, vec3(1. / 2.4)) - .055, step(.0031308, c)), 1);
}
