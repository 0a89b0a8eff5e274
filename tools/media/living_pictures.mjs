// Turns pictures of service/media into short looping clips: the view drifts, near things move more than far ones,
// and snow, dust, steam or light moves over them. Only for people who add sample videos; the service needs the results.
//
//   node tools/media/living_pictures.mjs            every clip that is missing
//   node tools/media/living_pictures.mjs whale      only this one, drawn anew
//
// Needs ffmpeg and Chromium on the PATH (CHROMIUM=program takes another browser).
import { execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import { copyFileSync, existsSync, mkdtempSync, readFileSync, rmSync, statSync } from 'node:fs';
import { createServer } from 'node:http';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { list } from './living_list.mjs';

const here = dirname(fileURLToPath(import.meta.url));
const media = join(here, '../../service/media');
const FPS = 30;
const SECONDS = 12;
/** Upright films fill the whole screen, wide ones a third of it. */
const KINDS = {
  covers: { size: [640, 360], most: 185_000 },
  tall: { size: [540, 960], most: 460_000 },
  scenes: { size: [540, 960], most: 460_000 },
};
/** Bytes of the first seconds, which somebody on a slow line waits for. */
const FIRST = 70_000;

/** Runs in the page: draws one frame after the other and posts its pixels. */
async function film({ shader, width, height, frames, look }) {
  const post = (path, body) => fetch(path, { method: 'POST', body });
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const gl = canvas.getContext('webgl2', { preserveDrawingBuffer: true });
  const program = gl.createProgram();
  const corners =
    '#version 300 es\nvoid main(){vec2 v=vec2((gl_VertexID<<1)&2,gl_VertexID&2);gl_Position=vec4(v*2.-1.,0,1);}';
  for (const [type, text] of [
    [gl.VERTEX_SHADER, corners],
    [gl.FRAGMENT_SHADER, shader],
  ]) {
    const part = gl.createShader(type);
    gl.shaderSource(part, text);
    gl.compileShader(part);
    if (!gl.getShaderParameter(part, gl.COMPILE_STATUS)) throw new Error(gl.getShaderInfoLog(part));
    gl.attachShader(program, part);
  }
  gl.linkProgram(program);
  // biome-ignore lint/correctness/useHookAtTopLevel: WebGL calls it that
  gl.useProgram(program);
  const picture = await createImageBitmap(await (await fetch('/picture')).blob(), { imageOrientation: 'flipY' });
  gl.bindTexture(gl.TEXTURE_2D, gl.createTexture());
  gl.texImage2D(gl.TEXTURE_2D, 0, gl.SRGB8_ALPHA8, gl.RGBA, gl.UNSIGNED_BYTE, picture);
  gl.generateMipmap(gl.TEXTURE_2D);
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR_MIPMAP_LINEAR);
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_S, gl.MIRRORED_REPEAT);
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_T, gl.MIRRORED_REPEAT);
  const uniform = (name) => gl.getUniformLocation(program, name);
  gl.uniform2f(uniform('size'), width, height);
  for (const [name, value] of Object.entries(look)) {
    if (Array.isArray(value)) gl[`uniform${value.length}f`](uniform(name), ...value);
    else gl.uniform1f(uniform(name), value);
  }
  const bytes = width * height * 4;
  const phase = uniform('phase');
  const batch = 10;
  let sent;
  for (let frame = 0; frame < frames; frame += batch) {
    const pixels = new Uint8Array(bytes * batch);
    for (let at = 0; at < batch; at++) {
      gl.uniform1f(phase, (frame + at) / frames);
      gl.drawArrays(gl.TRIANGLES, 0, 3);
      gl.readPixels(0, 0, width, height, gl.RGBA, gl.UNSIGNED_BYTE, pixels.subarray(at * bytes, (at + 1) * bytes));
    }
    await sent;
    sent = post('/frame', pixels);
  }
  await sent;
  await post('/end');
}

const run = async (...args) => {
  const child = spawn('ffmpeg', ['-v', 'error', '-y', ...args].map(String), {
    stdio: ['ignore', 'inherit', 'inherit'],
  });
  const [code] = await once(child, 'close');
  if (code) throw new Error(`ffmpeg ended with ${code}`);
};

/** Bytes of the pictures up to the second keyframe. */
function firstPart(file) {
  const shown = ['-show_entries', 'packet=size,flags', '-of', 'csv=p=0', file];
  const packets = execFileSync('ffprobe', ['-v', 'error', '-select_streams', 'v', ...shown], { encoding: 'utf8' });
  const rows = packets.trim().split('\n');
  const end = rows.findIndex((row, at) => at && row.includes('K'));
  return rows.slice(0, end).reduce((sum, row) => sum + Number.parseInt(row, 10), 0);
}

/** The best quality that fits, as a whole and in the first part. */
async function encode(frames, sound, target, most) {
  const heard = ['-stream_loop', -1, '-i', join(media, 'clips', `${sound}.mp4`), '-map', '0:v', '-map', '1:a'];
  const keys = `keyint=${FPS * 2}:min-keyint=${FPS * 2}:scenecut=0:open-gop=0:aq-mode=3`;
  const fades = `afade=in:d=0.8,afade=out:st=${SECONDS - 1}:d=1`;
  const audio = ['-af', fades, '-c:a', 'aac', '-b:a', '32k', '-ac', 1, '-ar', 44100, '-t', SECONDS];
  const video = ['-c:v', 'libx264', '-preset', 'slow', '-profile:v', 'main', '-pix_fmt', 'yuv420p'];
  const part = `${frames}.mp4`;
  for (let crf = 26, share = 0.8; ; ) {
    const quality = ['-crf', crf, '-x264-params', `${keys}:zones=0,${FPS * 2 - 1},b=${share.toFixed(2)}`];
    await run('-i', frames, ...heard, ...video, ...quality, ...audio, '-movflags', '+faststart', part);
    const first = firstPart(part);
    const over = Math.log2(statSync(part).size / most);
    // Six steps halve the size.
    if (over > 0 && crf < 42) crf += Math.ceil(over * 6);
    else if (first > FIRST && share > 0.3) share *= (0.95 * FIRST) / first;
    else break;
  }
  copyFileSync(part, target);
}

/** What the browser asks for and sends while it draws. */
async function answer(request, response, { page, picture, encoder, ended }) {
  if (request.url === '/picture') return response.end(readFileSync(picture));
  if (request.url === '/frame')
    for await (const part of request) if (!encoder.stdin.write(part)) await once(encoder.stdin, 'drain');
  if (request.url === '/end') ended();
  response.writeHead(200, { 'content-type': 'text/html' }).end(request.method === 'GET' ? page : '');
}

/** A browser of its own, since one that is remote-controlled repeats every frame to whoever controls it. */
async function show(job) {
  const server = createServer((request, response) => answer(request, response, job));
  await new Promise((done) => server.listen(0, '127.0.0.1', done));
  const profile = mkdtempSync(join(tmpdir(), 'living-browser-'));
  // Mesa's software OpenGL is twice as fast as the browser's own.
  const gl = ['--use-gl=angle', '--use-angle=gl-egl', '--enable-unsafe-swiftshader', '--ignore-gpu-blocklist'];
  const args = ['--headless', '--no-sandbox', '--no-first-run', `--user-data-dir=${profile}`, ...gl];
  const address = `http://127.0.0.1:${server.address().port}/`;
  const browser = spawn(process.env.CHROMIUM ?? 'chromium', [...args, address], { stdio: 'ignore' });
  const gone = once(browser, 'exit');
  await Promise.race([job.end, gone]);
  browser.kill();
  await gone;
  server.close();
  rmSync(profile, { recursive: true, force: true, maxRetries: 20 });
}

async function draw({ name, picture, sound, ...look }) {
  const { size, most } = KINDS[picture.split('/')[0]];
  const [width, height] = size;
  const folder = mkdtempSync(join(tmpdir(), 'living-'));
  const frames = join(folder, 'frames.mkv');
  const raw = ['-f', 'rawvideo', '-pix_fmt', 'rgba', '-s', `${width}x${height}`, '-r', FPS, '-i', '-'];
  const kept = ['-vf', 'vflip', '-c:v', 'libx264', '-preset', 'ultrafast', '-qp', 8, '-pix_fmt', 'yuv420p', frames];
  const encoder = spawn('ffmpeg', ['-v', 'error', '-y', ...raw, ...kept].map(String), {
    stdio: ['pipe', 'inherit', 'inherit'],
  });
  const shader = readFileSync(join(here, 'living.glsl'), 'utf8');
  const job = JSON.stringify({ shader, width, height, frames: FPS * SECONDS, look });
  const page = `<!doctype html><meta charset="utf-8"><script>(${film})(${job})</script>`;
  let ended;
  const end = new Promise((done) => {
    ended = done;
  });
  try {
    await show({ page, picture: join(media, `${picture}.webp`), encoder, end, ended });
    encoder.stdin.end();
    await once(encoder, 'close');
    await encode(frames, sound, join(media, 'clips', `${name}.mp4`), most);
  } finally {
    rmSync(folder, { recursive: true });
  }
}

const wanted = process.argv.slice(2);
for (const clip of list) {
  const missing = !existsSync(join(media, 'clips', `${clip.name}.mp4`));
  if (wanted.length ? !wanted.includes(clip.name) : !missing) continue;
  await draw(clip);
  console.log(clip.name);
}
