import { hasTextService, writeOutside } from '../core/background/textService';
import type { HandlerOf } from '../core/forms/handlers';
import { refuse, type Session } from '../core/people/session';
import { seenCaption, withCaptions } from '../core/records/captions';
import { get, idsIn, type Rec } from '../core/records/record';
import { isKnownIn } from './styleShops';

/** Of a description. */
export const MOST_CHARACTERS = 400;
const MOST_GOODS = 20;

const TASK = `You describe goods for the customers of a clothing shop, from what the shop says of them, and make nothing up.
First one sentence, then up to four short lines with one reason each to buy them. Plain text of at most 200 characters.`;

const TOLD = ['classId', 'brandId', 'season', 'colorIds'];

export const ownStyle = (id: unknown, session: Session) => {
  const style = get('dres_style', id, session);
  return isKnownIn(style, session.shopId) ? style : refuse('本店没有此货品');
};

function aboutStyle(style: Rec<'dres_style'>, session: Session) {
  const properties = TOLD.map((field) =>
    seenCaption(field, style[field as keyof typeof style], session),
  );
  return [style.name, ...properties].filter(Boolean).join('\n');
}

export const noTextService = () => refuse('此服务器没有连接文案生成服务');

/** Has a text written for each of some goods. */
export const writeDescriptions: HandlerOf<'vx-dres-getAiDescribe'> = ({ spuIds }, session) => {
  if (!hasTextService()) return noTextService();
  const ids = idsIn({ ids: spuIds });
  if (ids.length > MOST_GOODS) refuse(`一次最多为${MOST_GOODS}款货品写文案`);
  const styles = ids.map((id) => ownStyle(id, session));
  const shown = withCaptions(
    styles.map(({ id, name, code, docId, imgTxt }) => ({ id, name, code, docId, imgTxt })),
    session,
  );
  const questions = styles.map((style) => aboutStyle(style, session));
  return Promise.all(
    questions.map((content) => writeOutside(TASK, [{ role: 'user', content }])),
  ).then((texts) => {
    if (!texts.some(Boolean)) refuse('文本服务没有回答，请稍后再试');
    // What the service has left out keeps its text.
    const rows = shown.map((row, index) => ({
      ...row,
      imgTxt: texts[index]?.slice(0, MOST_CHARACTERS) ?? row.imgTxt,
    }));
    return { rows };
  });
};
