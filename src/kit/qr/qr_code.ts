import { create } from 'qrcode';

export interface QrMatrix {
  /** Modules along one side. */
  size: number;
  isDark(x: number, y: number): boolean;
  /** Part of one of the three squares by which a scanner finds the code. */
  isFinder(x: number, y: number): boolean;
}

const finder = 7;

export function qrMatrix(text: string): QrMatrix {
  // Scanners read every mask alike; to look for the most even of the eight takes longer than all the rest.
  const { modules } = create(text, { errorCorrectionLevel: 'L', maskPattern: 0 });
  const { size } = modules;
  const isFirst = (at: number) => at < finder;
  const isLast = (at: number) => at >= size - finder;
  return {
    size,
    isDark: (x, y) => modules.get(y, x) !== 0,
    isFinder: (x, y) => (isFirst(x) && (isFirst(y) || isLast(y))) || (isLast(x) && isFirst(y)),
  };
}

/** A code is only found with this many light modules around it. */
const edge = 4;

type Pen = OffscreenCanvasRenderingContext2D;

/** Draws the code with its white edge into a square, at whole pixels. */
export function drawQr(pen: Pen, text: string, left: number, top: number, side: number): void {
  const { size, isDark } = qrMatrix(text);
  const module = Math.floor(side / (size + 2 * edge));
  const margin = Math.floor((side - module * size) / 2);
  pen.fillStyle = '#fff';
  pen.fillRect(left, top, side, side);
  pen.fillStyle = '#000';
  for (let y = 0; y < size; y++)
    for (let x = 0; x < size; x++)
      if (isDark(x, y)) pen.fillRect(left + margin + x * module, top + margin + y * module, module, module);
}

export async function pngOf(canvas: OffscreenCanvas): Promise<Uint8Array> {
  const blob = await canvas.convertToBlob({ type: 'image/png' });
  return new Uint8Array(await blob.arrayBuffer());
}
