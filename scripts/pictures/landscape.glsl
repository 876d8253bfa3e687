#version 300 es
// One imagined place: sky with clouds, ground that water may cover, and the light of an hour.
precision highp float;
out vec4 colour;

uniform vec2 size;
uniform vec3 eye;          // x, height, z
uniform vec2 look;         // turn and tilt of the head
uniform float zoom;
uniform vec2 sunAt;        // turn and height of the sun or moon
uniform vec3 sunlight, zenith, horizon, glow, ambience;
uniform float clouds;      // 0 none, 1 overcast
uniform float haze;
uniform float seed;
uniform float relief;      // height of the mountains
uniform float spread;      // how wide they are
uniform vec2 shore;        // where the ground begins to rise, and where it has its full height
uniform float water;       // height of the water, far below 0 for none
uniform float waves;
uniform float snowline;
uniform vec3 rock, grass, snow;
uniform float smoothness;  // 0 rocky, 1 dunes
uniform float stars, aurora;

const mat2 turn = mat2(0.8, 0.6, -0.6, 0.8);
vec3 sun;

float hash(ivec2 p) {
  uint n = uint(p.x) * 1597334677u ^ uint(p.y) * 3812015801u;
  n = (n ^ (n >> 15)) * 2246822519u;
  n = (n ^ (n >> 13)) * 3266489917u;
  return float((n ^ (n >> 16)) >> 8) / 16777216.0;
}

/** Value and slope of smooth noise. */
vec3 noise(vec2 p) {
  vec2 cell = floor(p), f = p - cell;
  ivec2 i = ivec2(cell);
  vec2 u = f * f * f * (f * (f * 6.0 - 15.0) + 10.0);
  vec2 du = 30.0 * f * f * (f * (f - 2.0) + 1.0);
  float a = hash(i), b = hash(i + ivec2(1, 0)), c = hash(i + ivec2(0, 1)), d = hash(i + ivec2(1, 1));
  float k = a - b - c + d;
  return vec3(a + (b - a) * u.x + (c - a) * u.y + k * u.x * u.y, du * (vec2(b - a, c - a) + k * u.yx));
}

float cloudy(vec2 p, int octaves) {
  float sum = 0.0, weight = 0.5;
  for (int i = 0; i < octaves; i++) {
    sum += weight * noise(p).x;
    weight *= 0.5;
    p = turn * p * 2.03;
  }
  return sum;
}

float ground(vec2 at, int octaves) {
  vec2 p = at / spread + seed * 17.3;
  float sum = 0.0, weight = 1.0;
  vec2 slope = vec2(0.0);
  for (int i = 0; i < octaves; i++) {
    vec3 n = noise(p);
    slope += n.yz * (1.0 - smoothness * 0.7);
    // Steep places keep less of the fine relief, as if rain had washed them.
    sum += weight * n.x / (1.0 + 0.8 * dot(slope, slope));
    weight *= mix(0.5, 0.32, smoothness);
    p = turn * p * 2.0;
  }
  float rise = smoothstep(shore.x, shore.y, at.y + 0.35 * abs(at.x) * step(0.0, water + 50.0));
  return relief * (sum - 0.25) * rise - 0.6 * (1.0 - rise) * step(0.0, water + 50.0);
}

vec3 starlight(vec3 ray) {
  vec2 at = vec2(atan(ray.x, ray.z) * 260.0, ray.y * 300.0);
  ivec2 cell = ivec2(floor(at));
  float lucky = hash(cell);
  vec2 place = vec2(hash(cell + 91), hash(cell + 37)) * 0.6 + 0.2;
  float spot = smoothstep(0.32, 0.0, length(fract(at) - place));
  float band = exp(-pow((ray.y - 0.35 - ray.x * 0.9) * 4.2, 2.0));
  vec3 tint = mix(vec3(1.0, 0.85, 0.7), vec3(0.75, 0.85, 1.0), hash(cell + 7));
  vec3 light = tint * spot * step(0.955 - band * 0.05, lucky) * pow(hash(cell + 53), 4.0) * 5.0;
  float dust = cloudy(ray.xy * 6.0 + 3.0, 8), lanes = cloudy(ray.xy * 11.0 + 3.0 * dust + 11.0, 8);
  vec3 haze = mix(vec3(0.07, 0.08, 0.2), vec3(0.32, 0.2, 0.17), dust * dust);
  light += band * (0.25 + 1.3 * band * dust) * haze * smoothstep(0.68, 0.38, lanes);
  return light;
}

vec3 curtains(vec3 ray) {
  float around = atan(ray.x, ray.z);
  vec3 light = vec3(0.0);
  for (int i = 0; i < 4; i++) {
    float n = float(i);
    float fold = around + 0.35 * (noise(vec2(around * 4.0 + n * 9.0, n)).x - 0.5);
    float hem = 0.12 + n * 0.11 + 0.3 * (noise(vec2(fold * 2.3 + n * 5.0 + seed, n * 3.0)).x - 0.3);
    float above = ray.y - hem - 0.02 * noise(vec2(fold * 40.0, n)).x;
    float threads = 0.35 + 0.65 * cloudy(vec2(fold * 46.0 + n * 7.0, ray.y * 0.8), 4) * 1.6;
    float strength = smoothstep(-0.012, 0.03, above) * exp(-max(above, 0.0) * (6.5 - n)) * noise(vec2(fold * 1.7 + n * 4.0, 8.0)).x;
    light += strength * threads * mix(vec3(0.1, 1.0, 0.5), vec3(0.55, 0.2, 0.95), smoothstep(0.05, 0.4, above));
  }
  return light * 0.85;
}

vec3 air(vec3 ray) {
  float up = max(ray.y, 0.0);
  float near = max(dot(ray, sun), 0.0);
  vec3 light = mix(horizon, zenith, 1.0 - exp(-up * 4.2));
  return light + glow * (0.45 * pow(near, 5.0) + 0.5 * pow(near, 40.0)) * exp(-up * 1.6);
}

vec3 sky(vec3 ray) {
  vec3 light = air(ray);
  float near = max(dot(ray, sun), 0.0);
  if (stars > 0.0) light += stars * starlight(ray) * smoothstep(0.0, 0.18, ray.y);
  if (aurora > 0.0) light += aurora * curtains(ray);
  light += sunlight * (smoothstep(0.99945, 0.9997, near) * 6.0 + 0.35 * pow(near, 900.0));
  if (clouds > 0.0 && ray.y > 0.005) {
    vec2 p = ray.xz / (ray.y + 0.16) * 1.7 + seed * 5.1;
    p += 0.5 * noise(p * 0.8).x;
    float thick = cloudy(p, 8);
    float cover = smoothstep(0.62 - clouds * 0.38, 0.86 - clouds * 0.3, thick);
    float towardsSun = cloudy(p + normalize(sun.xz - ray.xz * 0.9 + 0.001) * 0.13, 6);
    float lit = clamp(0.55 + (thick - towardsSun) * 3.2, 0.0, 1.0);
    vec3 bright = sunlight * (0.42 + 0.75 * pow(near, 6.0)) + horizon * 0.35;
    vec3 dark = mix(zenith, horizon, 0.55) * 0.72 + glow * 0.12;
    light = mix(light, mix(dark, bright, lit), cover * smoothstep(0.005, 0.14, ray.y) * 0.92);
  }
  return light;
}

/** How far the ground is along a ray; negative if it never meets it. */
float meet(vec3 from, vec3 ray, float most, int steps) {
  float t = 0.02;
  for (int i = 0; i < steps; i++) {
    vec3 p = from + ray * t;
    float above = p.y - ground(p.xz, 9);
    if (above < 0.0006 * t) return t;
    if (t > most || (ray.y > 0.0 && p.y > relief * 1.3 + 0.5)) return -1.0;
    t += max(above * 0.42, 0.0008 * t);
  }
  return t;
}

vec3 shade(vec3 p, float t, vec3 ray) {
  float e = max(0.0012 * t, 0.0015);
  float here = ground(p.xz, 13);
  vec3 normal = normalize(vec3(here - ground(p.xz + vec2(e, 0), 13), e, here - ground(p.xz + vec2(0, e), 13)));
  float steep = 1.0 - normal.y;
  float patchy = cloudy(p.xz * 9.0, 5);
  float layers = cloudy(vec2(p.y * 26.0, p.x * 4.0 + p.z * 3.0), 4);
  vec3 soil = rock * mix(0.65 + 0.7 * layers, 1.0, smoothness * smoothness * 0.9);
  float meadow = smoothstep(0.42, 0.18, steep + (patchy - 0.5) * 0.25) * smoothstep(snowline, snowline * 0.55, p.y + patchy * 0.15 * relief);
  float blades = mix(0.45 + 1.1 * cloudy(p.xz * 60.0, 4), 1.0, smoothness * smoothness * 0.9);
  soil = mix(soil, grass * blades, meadow);
  float white = smoothstep(snowline * 0.86, snowline * 1.06, p.y + (patchy - 0.5) * 0.5 * relief) * smoothstep(0.62, 0.34, steep);
  soil = mix(soil, snow, white);

  float shadow = 1.0, s = 0.02 + 0.002 * t;
  for (int i = 0; i < 40; i++) {
    vec3 q = p + sun * s;
    float above = q.y - ground(q.xz, 7);
    shadow = min(shadow, 0.5 + 14.0 * above / s);
    if (shadow < 0.0 || q.y > relief * 1.2) break;
    s += clamp(above * 0.7, 0.015, 0.6);
  }
  shadow = smoothstep(0.0, 1.0, clamp(shadow, 0.0, 1.0));
  float direct = max(dot(normal, sun), 0.0) * shadow;
  float back = max(dot(normal, normalize(vec3(-sun.x, 0.2, -sun.z))), 0.0);
  return soil * (sunlight * direct * 2.1 + ambience * (0.55 + 0.45 * normal.y) + glow * 0.12 * back);
}

vec3 veil(vec3 light, vec3 ray, float t, float height) {
  float thick = 1.0 - exp(-haze * t * exp(-max(height, 0.0) * 0.5));
  vec3 far = mix(air(normalize(vec3(ray.x, 0.02, ray.z))), mix(horizon, zenith, 0.35), 0.6);
  return mix(light, far, thick);
}

float swell(vec2 p) {
  float sum = 0.0, weight = 1.0;
  vec2 q = p;
  for (int i = 0; i < 7; i++) {
    float n = noise(q).x;
    sum += weight * (1.0 - abs(2.0 * n - 1.0));
    weight *= 0.46;
    q = turn * q * vec2(1.9, 2.2) + 3.1;
  }
  return sum;
}

vec3 picture(vec2 at) {
  vec2 lens = (at - 0.5 * size) / size.y;
  vec3 ray = normalize(vec3(lens, zoom));
  ray.yz = mat2(cos(look.y), -sin(look.y), sin(look.y), cos(look.y)) * ray.yz;
  ray.xz = mat2(cos(look.x), -sin(look.x), sin(look.x), cos(look.x)) * ray.xz;

  float t = meet(eye, ray, 60.0, 420);
  float surface = ray.y < 0.0 ? (water - eye.y) / ray.y : -1.0;
  if (water > -50.0 && surface > 0.0 && (t < 0.0 || surface < t)) {
    vec3 p = eye + ray * surface;
    float e = 0.004 + 0.0015 * surface;
    vec2 q = p.xz * vec2(3.0, 7.0) * (0.6 + waves);
    float h = swell(q);
    vec2 slope = vec2(swell(q + vec2(e * 8.0, 0)) - h, swell(q + vec2(0, e * 8.0)) - h) / (e * 8.0);
    float calm = waves / (1.0 + surface * 0.35);
    vec3 normal = normalize(vec3(-slope.x * calm * 0.16, 1.0, -slope.y * calm * 0.3));
    vec3 mirrored = reflect(ray, normal);
    mirrored.y = abs(mirrored.y) + 0.004;
    mirrored = normalize(mirrored);
    vec3 reflection = sky(mirrored);
    float far = shore.x < 40.0 ? meet(p + vec3(0, 0.003, 0), mirrored, 40.0, 160) : -1.0;
    if (far > 0.0) {
      vec3 hit = p + mirrored * far;
      reflection = veil(shade(hit, far + surface, mirrored), mirrored, far + surface, hit.y);
    }
    float fresnel = 0.03 + 0.97 * pow(1.0 - max(dot(-ray, normal), 0.0), 5.0);
    vec3 depths = mix(zenith * 0.28, horizon * 0.22, 0.4) + ambience * 0.05;
    vec3 light = mix(depths, reflection, fresnel * 0.92);
    light += sunlight * pow(max(dot(mirrored, sun), 0.0), 380.0) * 1.2;
    return veil(light, ray, surface * 0.6, 0.0);
  }
  if (t < 0.0) return sky(ray);
  vec3 p = eye + ray * t;
  return veil(shade(p, t, ray), ray, t, p.y);
}

void main() {
  sun = vec3(sin(sunAt.x) * cos(sunAt.y), sin(sunAt.y), cos(sunAt.x) * cos(sunAt.y));
  vec3 light = vec3(0.0);
  for (int i = 0; i < 4; i++) light += picture(gl_FragCoord.xy + vec2(i & 1, i >> 1) * 0.5 - 0.25);
  light = max(light * 0.25, 0.0);
  light = light * (2.51 * light + 0.03) / (light * (2.43 * light + 0.59) + 0.14);
  light = pow(clamp(light, 0.0, 1.0), vec3(1.0 / 2.2));
  light = mix(vec3(dot(light, vec3(0.3, 0.59, 0.11))), light, 1.05);
  light = mix(light, light * light * (3.0 - 2.0 * light), 0.35);
  vec2 edge = gl_FragCoord.xy / size - 0.5;
  light *= 1.0 - 0.35 * dot(edge, edge);
  light += (hash(ivec2(gl_FragCoord.xy)) - 0.5) * 0.006;
  colour = vec4(light, 1.0);
}
