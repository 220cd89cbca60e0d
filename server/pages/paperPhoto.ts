import { script } from '../core/documents/html';

/** What an address of a picture must not have. */
const inAddress = (picture: string) => `data:image/svg+xml,${encodeURIComponent(picture)}`;

const STYLE = `<style>
#paper { display: block; margin: 16px auto 0; max-width: 100%; background: #fff }
</style>`;

const MARGIN = 24;

/** Phones keep photos, not drawings. */
const DRAW = `const paper = document.getElementById('paper');
const photo = document.getElementById('photo');
function draw() {
  const { naturalWidth: width, naturalHeight: height } = paper;
  const canvas = document.createElement('canvas');
  canvas.width = 2 * (width + ${2 * MARGIN});
  canvas.height = 2 * (height + ${2 * MARGIN});
  const context = canvas.getContext('2d');
  context.scale(2, 2);
  context.fillStyle = 'white';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.drawImage(paper, ${MARGIN}, ${MARGIN}, width, height);
  photo.href = paper.src = canvas.toDataURL();
}
if (paper.complete) draw();
else paper.addEventListener('load', draw, { once: true });`;

/** A paper as wide as the screen, to be kept as a photo by a long press or by its button. */
export const paperPhoto = (paper: string, name: string) => `${STYLE}
<img id="paper" src="${inAddress(paper)}" alt="${name}">
<p><a id="photo" class="button" download="${name}.png">保存图片</a></p>
${script(DRAW)}`;
