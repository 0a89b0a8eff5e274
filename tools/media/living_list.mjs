/** What stands in front of a plain ground, seen from slightly moving eyes. */
const thing = { near: [0.5, 0.48, 0.75], drift: [0.022, 0.014], closer: 0.05, sweep: 0.12 };
/** A wide view, nearer at the bottom. */
const view = { near: [0.5, 0, 0.01], floorNear: 1.2, drift: [0.02, 0.006], closer: 0.08 };
/**
 * Spread into an entry of the list, like the other looks. What is left of an entry after name,
 * picture and sound goes to the shader by key: an array of four through uniform4f, one of three
 * through uniform3f, a plain number through uniform1f. The length of `motes` and `tint` therefore
 * has to match the vector that the shader declares under that name; WebGL refuses another length
 * without an exception, and the uniform stays at zero.
 */
const dust = { motes: [0.22, 0.05, 0.5, 0.25], tint: [0.5, 0.42, 0.28] };
/**
 * Sets the same two keys as dust, stars, bubbles and petals, so an entry can carry just one of the
 * five. With two of them, the one spread later replaces both arrays whole; nothing is added up or
 * mixed. An entry without any of them leaves both uniforms at zero, which is what WebGL gives them
 * when the program is linked.
 */
const snow = { motes: [0.5, 0.09, -2, 0.4], tint: [0.75, 0.8, 0.9] };
/**
 * The two zeros at the end have to be written although an unset uniform is zero anyway: `motes` is
 * sent as one vector, and an array of two would go through uniform2f instead of uniform4f.
 */
const stars = { motes: [0.35, 0.035, 0, 0], tint: [0.5, 0.55, 0.7] };
/**
 * Only the whale takes these. Its entry spreads `thing` first, then this, and names `closer` last,
 * so it ends with these motes and this tint, the `near`, `drift` and `sweep` of `thing`, and a
 * `closer` of 0.12 instead of 0.05.
 */
const bubbles = { motes: [0.14, 0.07, -0.8, 0.3], tint: [0.25, 0.45, 0.5] };
/**
 * Shares no key with `view` or `scene`, so in the two entries that use it only the order of those
 * two matters: `closer` is 0.08 from `view`, then 0.1 from `scene`. New numbers here do not reach
 * clips that exist already, since a plain run draws only missing ones; scene_blossom and
 * scene_mountain_gate would have to be named on the command line.
 */
const petals = { motes: [0.12, 0.08, -1.2, 0.5], tint: [0.6, 0.25, 0.35] };
/** These stand for whole episodes. */
const scene = { closer: 0.1 };
/**
 * A function, because the place differs from picture to picture; the other looks are the same
 * wherever they are used. It answers an object to be spread, not the array itself: steam(0.5,
 * 0.45, 0.5) gives { steam: [0.5, 0.45, 0.5, 0.5] }, where the last number is fixed here and the
 * third falls back to 0.3. Its key is its own, so steam can stand beside dust or stars in one
 * entry without replacing them.
 */
const steam = (x, y, width = 0.3) => ({ steam: [x, y, width, 0.5] });

/** name of the clip, the picture that it shows, the clip whose sound it takes, and its looks (see living.glsl). */
export const list = [
  { name: 'hot_pot', picture: 'covers/hot-pot', sound: 'ramen', ...thing, ...steam(0.5, 0.45, 0.5) },
  { name: 'whale', picture: 'covers/whale', sound: 'jellyfish', ...thing, ...bubbles, waves: [1, 0.004], closer: 0.12 },
  { name: 'robot', picture: 'covers/robot', sound: 'robot_run', ...thing },
  { name: 'cake', picture: 'covers/cake', sound: 'paper_boat', ...thing, ...dust },
  { name: 'light_trails', picture: 'covers/light-trails', sound: 'night_drive', ...view, flicker: 0.9 },
  { name: 'fox_leaves', picture: 'covers/fox-leaves', sound: 'sakura', ...thing },
  { name: 'basketball', picture: 'covers/basketball', sound: 'sushi_belt', ...thing, ...dust },
  { name: 'moon_eaves', picture: 'covers/moon-eaves', sound: 'sky_lanterns', ...view, flicker: 0.35, ...dust },
  { name: 'orbit', picture: 'covers/orbit', sound: 'ringed_planet', ...view, ...stars, closer: 0.14 },
  { name: 'steamed_buns', picture: 'covers/steamed-buns', sound: 'latte', ...thing, ...steam(0.5, 0.5, 0.45) },
  { name: 'milky_way', picture: 'covers/milky-way', sound: 'aurora', ...view, ...stars },
  { name: 'penguin', picture: 'covers/penguin', sound: 'snow_street', ...thing, ...snow },
  { name: 'white_house', picture: 'covers/white-house', sound: 'shore', ...view, sweep: 0.1 },
  { name: 'terraces', picture: 'covers/terraces', sound: 'kites', ...view, waves: [1, 0.002], sweep: 0.14 },
  { name: 'football', picture: 'covers/football', sound: 'sushi_belt', ...thing },
  { name: 'ink_hills', picture: 'covers/ink-hills', sound: 'cloud_sail', ...view, closer: 0.12 },
  { name: 'burger', picture: 'covers/burger', sound: 'vinyl', ...thing },
  { name: 'network', picture: 'covers/network', sound: 'ringed_planet', ...view, ...stars, flicker: 0.8 },
  { name: 'oranges', picture: 'covers/oranges', sound: 'tulips', ...thing, ...dust },
  { name: 'telescope', picture: 'covers/telescope', sound: 'aurora', ...thing, ...stars },
  { name: 'lightning', picture: 'covers/lightning', sound: 'wet_window', ...view, waves: [0.4, 0.004], flicker: 1 },
  { name: 'headphones', picture: 'covers/headphones', sound: 'autumn_road', ...thing },
  { name: 'paper_hills', picture: 'covers/paper-hills', sound: 'paper_boat', ...view, drift: [0.035, 0.01], ...dust },
  { name: 'snow_moon', picture: 'covers/snow-moon', sound: 'alpine_lake', ...view, ...snow, waves: [0.36, 0.003] },
  { name: 'dunes', picture: 'covers/dunes', sound: 'balloons', ...view, ...dust },
  { name: 'lava', picture: 'covers/lava', sound: 'campfire', ...view, waves: [1, 0.003], flicker: 0.9 },
  { name: 'presents', picture: 'tall/presents', sound: 'snow_street', ...thing, ...dust },
  { name: 'sprout', picture: 'tall/sprout', sound: 'tulips', ...thing, ...dust },
  { name: 'neon_alley', picture: 'tall/neon-alley', sound: 'wet_window', ...view, waves: [0.35, 0.004], flicker: 0.4 },
  { name: 'popsicles', picture: 'tall/popsicles', sound: 'sakura', ...thing },
  { name: 'waterfall', picture: 'tall/waterfall', sound: 'shore', ...view, waves: [0.3, 0.006], flicker: 0.5, ...dust },
  { name: 'yarn_cat', picture: 'tall/cat', sound: 'window_cat', ...thing },
  { name: 'look_up', picture: 'tall/look-up', sound: 'towers', ...thing, closer: 0.14 },
  { name: 'paper_cave', picture: 'tall/paper-cave', sound: 'paper_boat', ...thing, closer: 0.16, ...dust },
  { name: 'noodle_box', picture: 'tall/noodle-box', sound: 'vinyl', ...thing, ...steam(0.5, 0.55, 0.3) },
  { name: 'astronaut', picture: 'tall/astronaut', sound: 'ringed_planet', ...thing, ...stars },
  { name: 'dunes_tall', picture: 'tall/dunes', sound: 'balloons', ...view, ...dust },
  { name: 'milky_way_tall', picture: 'tall/milky-way', sound: 'aurora', ...view, ...stars },
  { name: 'cloud_night', picture: 'tall/cloud-night', sound: 'cloud_sail', ...view, ...stars },
  { name: 'scene_palace_snow', picture: 'scenes/palace-snow', sound: 'snow_street', ...view, ...snow, ...scene },
  { name: 'scene_platform', picture: 'scenes/platform', sound: 'window_seat', ...view, flicker: 0.5, ...scene },
  { name: 'scene_street_lamp', picture: 'scenes/street-lamp', sound: 'snow_street', ...view, ...snow, ...scene },
  { name: 'scene_planet', picture: 'scenes/planet', sound: 'ringed_planet', ...thing, ...stars, ...scene },
  { name: 'scene_bamboo', picture: 'scenes/bamboo', sound: 'kites', ...view, ...dust, ...scene },
  {
    name: 'scene_lit_window',
    picture: 'scenes/lit-window',
    sound: 'wet_window',
    ...view,
    waves: [0.25, 0.004],
    flicker: 0.5,
    ...scene,
  },
  { name: 'scene_blossom', picture: 'scenes/blossom', sound: 'sakura', ...view, ...petals, ...scene },
  { name: 'scene_mountain_gate', picture: 'scenes/mountain-gate', sound: 'balloons', ...view, ...petals, ...scene },
  { name: 'scene_wheat', picture: 'scenes/wheat', sound: 'kites', ...view, waves: [0.4, 0.003], ...dust, ...scene },
  { name: 'scene_door', picture: 'scenes/door', sound: 'cloud_sail', ...view, flicker: 0.3, ...dust, ...scene },
  { name: 'scene_library', picture: 'scenes/library', sound: 'vinyl', ...view, flicker: 0.25, ...dust, ...scene },
  {
    name: 'scene_neon_alley',
    picture: 'scenes/neon-alley',
    sound: 'wet_window',
    ...view,
    waves: [0.35, 0.004],
    flicker: 0.4,
    ...scene,
  },
  { name: 'scene_low_tide', picture: 'scenes/low-tide', sound: 'dusk', ...view, waves: [0.42, 0.004], ...scene },
  {
    name: 'scene_moon_boat',
    picture: 'scenes/moon-boat',
    sound: 'aurora',
    ...view,
    waves: [0.4, 0.004],
    ...stars,
    ...scene,
  },
  { name: 'scene_city_lights', picture: 'scenes/city-lights', sound: 'night_drive', ...thing, flicker: 0.5, ...scene },
];
