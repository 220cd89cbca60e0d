/*
 * Draws made-up cards and shop photos on a page from which they can be saved, and recognises a
 * saved one when its photo comes back. Nothing reads the writing on a card: a strip of squares
 * along the lower edge carries the card's place in `sampleCards`, and `readCard` looks that strip
 * up and returns the text kept with the card. Drawing and reading share `squaresOf`, `BITS` and
 * `HEIGHT`, and have to change together.
 */
import { decode } from 'jpeg-js';
import { script } from '../core/documents/html';
import { findPicture } from '../core/documents/pictures';

/** What stands on an identity card or a bank card. */
interface CardText {
  name?: string;
  latinName?: string;
  id?: string;
  validDate?: string;
  cardNo?: string;
  cardBank?: string;
}

interface SampleCard {
  title: string;
  color: string;
  lines: string[];
  /** What whoever reads the card makes of it. */
  reads: CardText;
}

const WIDTH = 1270;
const HEIGHT = 840;

/**
 * The place in this list is the number in the squares, so new cards belong at the end: after a
 * change of order, a picture saved earlier would be read as another card.
 */
const sampleCards: SampleCard[] = [
  {
    title: '居民身份证（样本）人像面',
    color: '#dbe7ee',
    lines: ['姓名  李木子', '公民身份号码', '330100199001010017'],
    reads: { name: '李木子', latinName: 'Li Muzi', id: '330100199001010017' },
  },
  {
    title: '居民身份证（样本）国徽面',
    color: '#eee6db',
    lines: ['签发机关  样本市公安局', '有效期限', '2018.03.12-2038.03.12'],
    reads: { validDate: '2018.03.12-2038.03.12' },
  },
  {
    title: '居民身份证（样本）国徽面，已过期',
    color: '#eee0db',
    lines: ['签发机关  样本市公安局', '有效期限', '2010.03.12-2020.03.12'],
    reads: { validDate: '2010.03.12-2020.03.12' },
  },
  {
    title: '银行卡（样本）',
    color: '#cfe3d6',
    lines: ['招商银行 储蓄卡', '6225 8800 0000 1234'],
    reads: { cardNo: '6225880000001234', cardBank: '招商银行(储蓄卡)' },
  },
  {
    title: '门头照（样本）',
    color: '#e3dbee',
    lines: ['解放街店', '营业时间  9:00-21:00'],
    reads: {},
  },
  {
    title: '店内照（样本）',
    color: '#dbeee9',
    lines: ['货架  试衣间  收银台'],
    reads: {},
  },
];

/** A card has its number at its lower edge, in black and white squares, and once more in reverse. */
const BITS = 4;

/**
 * Lowest bit first, then the same reversed: 5 gives 1010 0101, where 1 is black. As the halves
 * contradict each other, an edge all black or all white matches no card. Four bits are kept, so 17
 * would look like 1.
 */
export function squaresOf(number: number) {
  const bits = Array.from({ length: BITS }, (_none, place) => Boolean(number & (1 << place)));
  return [...bits, ...bits.map((bit) => !bit)];
}

function drawn({ title, color, lines }: SampleCard, index: number) {
  const side = WIDTH / (2 * BITS);
  const squares = squaresOf(index + 1).map(
    (isBlack, place) =>
      `<path fill="${isBlack ? '#000' : '#fff'}" d="M${place * side} ${HEIGHT - 84}h${side}v84h-${side}z"/>`,
  );
  const text = lines.map((line, row) => `<text x="90" y="${300 + row * 110}">${line}</text>`);
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${WIDTH} ${HEIGHT}" width="${WIDTH}" height="${HEIGHT}" font-family="sans-serif" font-size="62">
<path fill="${color}" d="M0 0h${WIDTH}v${HEIGHT}H0z"/><text x="90" y="140" font-size="48" fill="#555">${title}</text>${text.join('')}${squares.join('')}</svg>`;
}

const saved = (svg: string) => `data:image/svg+xml;base64,${Buffer.from(svg).toString('base64')}`;

export const sampleCardsPath = '/web/sampleCards';

/** Only photos can be chosen in the application, so the page makes its drawings into some. */
export const sampleCardsPage = () => `<h3>样本证件</h3>
<p>本机服务器只认得这些证件：点按图片即可保存，再在应用中上传。</p>
${sampleCards
  .map(
    (card, index) =>
      `<p><a download="card${index + 1}.jpg"><img width="300" alt="" src="${saved(drawn(card, index))}"><br>${card.title}</a></p>`,
  )
  .join('\n')}
${script(`
for (const link of document.querySelectorAll('a')) {
  const picture = link.firstChild;
  const draw = () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: ${WIDTH}, height: ${HEIGHT} });
    canvas.getContext('2d').drawImage(picture, 0, 0);
    link.href = canvas.toDataURL('image/jpeg', 0.9);
  };
  if (picture.complete) draw();
  else picture.onload = draw;
}
`)}`;

const MOST_MEGABYTES = 256;

/** What stands on a photo of a sample card; nothing on any other picture. */
export function readCard(address: unknown): CardText {
  const [, id] = String(address ?? '').match(/\/doc\/stream\/([^!/]+)/) ?? [];
  const picture = id ? findPicture(decodeURIComponent(id)) : undefined;
  if (picture?.type !== 'image/jpeg') return {};
  try {
    const photo = decode(picture.content, { useTArray: true, maxMemoryUsageInMB: MOST_MEGABYTES });
    // The middle of the strip, which is 84 high: 42 above the lower edge of 840 is 95% of the way
    // down, whatever size the photo has by now.
    const row = Math.floor(photo.height * (1 - 42 / HEIGHT));
    const isBlack = (place: number) => {
      const column = Math.floor((photo.width * (place + 0.5)) / (2 * BITS));
      // A pixel has four bytes, and the first, red, is enough to tell black from white. JPEG
      // doesn't keep exact values, hence the halfway mark.
      return photo.data[4 * (row * photo.width + column)] < 128;
    };
    const seen = Array.from({ length: 2 * BITS }, (_none, place) => isBlack(place)).join();
    return sampleCards.find((_card, index) => squaresOf(index + 1).join() === seen)?.reads ?? {};
  } catch {
    // A damaged file, or one that needs more memory than allowed, counts as a picture without a
    // card.
    return {};
  }
}
