import { isLabelText, labelCounts, labelPictures } from '../../src/print/labels/labelPictures';
import { paperPictures } from '../../src/print/paper/drawing';
import { timeText } from '../core/records/record';

export interface Paper {
  /** The printer that it came out of. */
  printer: string;
  markup: string;
  time: string;
}

const MOST_KEPT = 40;

let papers: Paper[] = [];

/** What the printers of this machine's shop have printed, the newest first. */
export const printedPapers = () => papers;

export function keepPaper(printer: string, markup: string) {
  papers = [{ printer, markup, time: timeText() }, ...papers].slice(0, MOST_KEPT);
}

export function clearPapers() {
  papers = [];
}

const escapedHtml = (text: string) =>
  text.replace(/[&<>"]/g, (letter) => `&#${letter.charCodeAt(0)};`);

function drawn({ printer, markup, time }: Paper) {
  const isLabels = isLabelText(markup);
  const counts = isLabels ? labelCounts(markup) : [];
  const pictures = (isLabels ? labelPictures(markup) : paperPictures(markup)).map(
    (picture, place) =>
      `<div class="paper">${picture}${counts[place] > 1 ? `× ${counts[place]}` : ''}</div>`,
  );
  return `<section>
<h2>${escapedHtml(printer)} · ${time}</h2>
${pictures.join('\n')}
</section>`;
}

const paperList = () =>
  papers.map(drawn).join('\n') || '<p>还没有打印。用云盒或电脑打印后，小票会出现在这里。</p>';

/** Draws the papers, and new ones as they come. */
export const paperPage = (isPart: boolean, nonce: string) =>
  isPart
    ? paperList()
    : `<!doctype html><html lang="zh"><meta charset="utf-8">
<meta name="viewport" content="width=device-width"><title>打印的小票</title>
<style>
body { font: 15px system-ui; margin: 24px; background: #dfe3e8; color: #555 }
main { display: flex; flex-wrap: wrap; gap: 24px; align-items: flex-start }
h2 { font-size: 13px; font-weight: normal }
.paper { background: white; padding: 12px; margin-bottom: 12px; box-shadow: 0 1px 4px #0003 }
.paper svg { display: block; max-width: 100%; height: auto }
</style>
<main>${paperList()}</main>
<script nonce="${nonce}">
let shown = '';
setInterval(async () => {
  const text = await fetch('?part=1').then((answer) => answer.text()).catch(() => shown);
  if (text !== shown) document.querySelector('main').innerHTML = shown = text;
}, 1000);
</script>`;
