import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { join } from 'node:path';
import { Worker } from 'node:worker_threads';
import { row, run } from '../records/db';
import { shapesOf } from './pdf';
import { readPicture } from './readPicture';

interface Picture {
  type: string;
  content: Uint8Array;
}

/** What a photo shows is later looked for by its colour. */
export async function colorMark(type: string, content: Uint8Array) {
  if (type !== 'image/jpeg') return '';
  const color = await readPicture('color', content).catch(() => undefined);
  return color ? `-${Buffer.from(color.map(Math.round)).toString('hex')}` : '';
}

/** Keeps what somebody has uploaded. */
export const takePicture = async (type: string, content: Uint8Array) =>
  savePicture(type, content, await colorMark(type, content));

export function savePicture(type: string, content: Uint8Array, mark = '') {
  const id = `${randomUUID()}${mark}`;
  // The database takes only arrays of the place where it runs, which in tests of screens a buffer isn't.
  run('INSERT INTO file VALUES(?, ?, ?)', id, type, new Uint8Array(content));
  return id;
}

const SHAPES: Record<string, string> = {
  top: '<path d="M70 50 100 38q20 18 40 0l30 12 32 42-26 20-14-16v100H78V96l-14 16-26-20z"/>',
  trousers: '<path d="M78 40h84l10 164h-40l-12-108-12 108H68z"/>',
  skirt: '<path d="M88 42h64l6 22 34 130q-72 24-144 0L82 64z"/>',
  dress: '<path d="M90 36q30 22 60 0l8 44-12 22 34 100H60l34-100-12-22z"/>',
  coat: '<path d="M72 42 104 32l16 18 16-18 32 10 30 84-24 8-10-34 4 108H72l4-108-10 34-24-8z"/><path d="M120 50v158" stroke="#0003" stroke-width="3"/>',
  shoe: '<path d="M52 130q34 6 54-34l20 6q6 34 62 40 12 4 12 26H48z"/>',
  bag: '<path d="M58 96h124l10 100H48z"/><path d="M88 96q0-44 32-44t32 44" fill="none" stroke="#0005" stroke-width="7"/>',
};

/** A drawn piece of clothing: the id says which one and in what colour. */
function drawn(id: string): Picture | undefined {
  const [, shape, color] = id.match(/^goods-([a-z]+)-([0-9a-f]{6})$/) ?? [];
  if (!Object.hasOwn(SHAPES, shape)) return;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 240 240" width="640" height="640">
<defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="#fff"/><stop offset="1" stop-color="#e9ecef"/></linearGradient></defs>
<path fill="url(#g)" d="M0 0h240v240H0z"/><g fill="#${color}" stroke="#0002" stroke-width="2" stroke-linejoin="round">${SHAPES[shape]}</g></svg>`;
  return { type: 'image/svg+xml', content: Buffer.from(svg) };
}

/** The background of a membership card. */
function ofCard(id: string): Picture | undefined {
  const [, color] = id.match(/^card-([0-9a-f]{6})$/) ?? [];
  if (!color) return;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 630 380" width="1260" height="760">
<path fill="#${color}" d="M0 0h630v380H0z"/><g fill="#fff" fill-opacity=".07"><circle cx="560" cy="40" r="190"/><circle cx="600" cy="330" r="150"/><path d="M0 380 260 210l170 170z"/></g></svg>`;
  return { type: 'image/svg+xml', content: Buffer.from(svg) };
}

/** A supplier's paper as a phone sees it. */
function photographed(id: string): Picture | undefined {
  const [, number, page] = id.match(/^ticket-(\d)(\d)$/) ?? [];
  if (!page) return;
  const lines = Array.from({ length: 9 }, (_, line) => {
    const y = 150 + line * 26;
    const width = 60 + ((Number(number) * 37 + line * 53) % 70);
    return `<path d="M88 ${y}h${width}M236 ${y}h22M290 ${y}h34"/>`;
  });
  const { shapes, width } = shapesOf(`销售单 No.${number}0${page}`, 24);
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 560" width="800" height="1120">
<path fill="#8b7763" d="M0 0h400v560H0z"/><g transform="rotate(${Number(number) - 3} 200 280)">
<path fill="#fbfaf5" d="M64 36h284v488H64z"/><g transform="translate(${206 - width / 2} 84)" fill="#333">${shapes}</g>
<path d="M84 116h244M84 400h244" stroke="#777" stroke-dasharray="6 4"/><g stroke="#555" stroke-width="7">${lines.join('')}</g>
<path d="M88 432h70M250 432h74M88 464h50M270 464h54" stroke="#222" stroke-width="10"/></g></svg>`;
  return { type: 'image/svg+xml', content: Buffer.from(svg) };
}

const drawingOf = (id: string) => drawn(id) ?? ofCard(id) ?? photographed(id);

/** The picture behind an address "…/doc/stream/<id>!<size>"; every size is the stored one. */
export const findPicture = (id: string): Picture | undefined =>
  drawingOf(id) ?? row<Picture>('SELECT type, content FROM file WHERE id = ?', id);

const MOST_KEPT = 500;
const photos = new Map<string, Promise<Picture>>();

/** Two megabytes of each stay with the thread until it ends. */
const MOST_PAINTED = 25;
let painted = 0;

let painter: Worker | undefined;
let last: Promise<unknown> = Promise.resolve();

/** In a thread of its own, one after the other: tills don't wait, whoever asks for however many. */
function photograph({ content }: Picture): Promise<Picture> {
  const painting = last.then(async () => {
    if (!painter) {
      painter = new Worker(join(__dirname, 'painter.mjs'));
      painter.unref();
      // What it fails at ends it, and the next picture has another one.
      painter.once('error', () => {
        painter = undefined;
      });
    }
    painter.postMessage(Buffer.from(content).toString());
    const [photo] = await once(painter, 'message');
    painted += 1;
    if (painted % MOST_PAINTED === 0) {
      await painter?.terminate();
      painter = undefined;
    }
    return { type: 'image/png', content: photo as Uint8Array };
  });
  last = painting.catch(() => undefined);
  return painting;
}

/** Whether nobody has asked for this drawing yet: to make a photo of it takes some time. */
export const isToBePainted = (id: string) => !photos.has(id) && Boolean(drawingOf(id));

const MOST_SHARED = 1_000;
const shared = new Map<string, WeakRef<Picture>>();

/** However many read it at the same time, and however slowly, a stored photo is in the memory once. */
function sharedPicture(id: string) {
  const known = shared.get(id)?.deref();
  const picture = known ?? findPicture(id);
  if (shared.size >= MOST_SHARED) shared.clear();
  if (picture && !known) shared.set(id, new WeakRef(picture));
  return picture;
}

/** The same for devices: phones show no drawings, so that each of them becomes a photo once. */
export async function shownPicture(id: string) {
  const drawing = drawingOf(id);
  if (!drawing) return sharedPicture(id);
  const photo = photos.get(id) ?? photograph(drawing);
  photos.set(id, photo);
  photo.catch(() => photos.delete(id));
  if (photos.size > MOST_KEPT) photos.delete(photos.keys().next().value as string);
  return photo;
}
