/*
 * Puts the known facts of a sticker function into a question, gathers the answer of the text
 * service piece by piece and cuts it into separate texts.
 */
import { AiTextApi } from '../../ai/marketing/AiTextApi';
import { t } from '../../core/texts/i18n';
import { captioned, listed } from '../../core/texts/punctuation';
import type { StickerFunction } from '../stickerFunctions';

/** What the question asks to have between two texts. */
const BETWEEN = /^\s*-{3,}\s*$/m;

/** Has the text service write what customers could share about the shop. */
export async function writeSuggestions({ shopInfo, aiPromptConfig }: StickerFunction) {
  // Facts without a value are left out, a word count of 0 among them.
  const facts = [
    [t('stickerShopName'), shopInfo?.shopName],
    [t('stickerShopAddr'), shopInfo?.shopAddr],
    [t('stickerShopCategory'), shopInfo?.shopCategory],
    [t('stickerWordCount'), aiPromptConfig?.wordCnt],
    [t('stickerTheme'), aiPromptConfig?.theme],
    [t('stickerKeywords'), listed(aiPromptConfig?.keyWords ?? [])],
  ].flatMap(([name = '', value]) => (value ? captioned(name, value) : []));
  const question = [t('stickerAskForSuggestions'), ...facts].join('\n');
  const { data: config } = await AiTextApi.selfConfig();
  // The whole answer is gathered before it is cut, as a dividing line may be spread over two
  // pieces.
  let text = '';
  await AiTextApi.writeText(
    { question, messages: [], config: config ?? {} },
    (piece) => {
      text += piece;
    },
    new AbortController().signal,
  );
  // 'A\n---\nB\n---' gives A and B: the empty rest after the last divider is dropped, and dashes
  // within a sentence don't cut.
  return text
    .split(BETWEEN)
    .map((one) => one.trim())
    .filter(Boolean);
}
