import { mkdirSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

interface Film {
  width: number;
  height: number;
  /** How light each point is, or all of them. */
  luma: number | Buffer;
  blue?: number;
  red?: number;
}

/** Starts the browser with a camera that sees one picture all the time. */
export function launchWithCamera(name: string, { width, height, luma, blue, red }: Film) {
  const folder = join(tmpdir(), 'quillo-films');
  mkdirSync(folder, { recursive: true });
  const file = join(folder, `${name}.y4m`);
  const points = width * height;
  const frame = [
    `YUV4MPEG2 W${width} H${height} F10:1 Ip A1:1 C420jpeg\n`,
    'FRAME\n',
    typeof luma === 'number' ? Buffer.alloc(points, luma) : luma,
    Buffer.alloc(points / 4, blue ?? 128),
    Buffer.alloc(points / 4, red ?? 128),
  ];
  writeFileSync(file, Buffer.concat(frame.map((part) => Buffer.from(part))));
  return {
    executablePath: process.env.CHROMIUM || undefined,
    args: [
      '--disable-gpu',
      '--use-fake-ui-for-media-stream',
      '--use-fake-device-for-media-stream',
      `--use-file-for-fake-video-capture=${file}`,
    ],
  };
}
