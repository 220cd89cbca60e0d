/*
 * Turns a sticker function into the rows of its edit form. A table tells which rows each section
 * has, the function's type picks the sections, and the rows are then filled with translated titles
 * and the values the function holds now. Rows are plain snapshots: after a change they have to be
 * built again to show the new value. Also decides which function comes with a tutorial.
 */
import { type TextKey, t } from '../../core/texts/i18n';
import { FuncFormFieldType, TutorialShowMode } from '../form/FuncFormItem';
import type { FunctionItem } from '../PasterFuncDetailStore';
import type { OwnFunction } from '../Sticker';
import { LINK_HOSTS, PasterType, type Section, sectionsOf } from '../stickerFunctions';

/**
 * Titles and placeholders stand here as text keys, not words, because the tables are built once
 * when the module loads, while translation happens on each call of formItems. Where part is given,
 * the row edits one key inside the object that field names.
 */
interface Spec extends Pick<FunctionItem, 'field' | 'part' | 'fieldType' | 'required'> {
  title: TextKey;
  placeholder?: TextKey;
}

const { Input, MultiInput, InfoText, WechatQRCode, Images, ListSelector, KeyWords, Suggestions } =
  FuncFormFieldType;

/**
 * These two come first in every form, whatever the type, even one this version doesn't know.
 */
const TITLES: Spec[] = [
  { field: 'title', fieldType: Input, title: 'stickerTitle' },
  { field: 'subTitle', fieldType: Input, title: 'stickerSubTitle', required: false },
];

const shopInfo = (part: string, title: TextKey): Spec => ({
  field: 'shopInfo',
  part,
  fieldType: Input,
  title,
});

/** What each part of a function's content consists of. */
const ITEMS: Record<Section, Spec[]> = {
  wechat: [
    { field: 'docId', fieldType: WechatQRCode, title: 'stickerWechatCode', required: true },
    { field: 'text', fieldType: Input, title: 'stickerWechatText', required: false },
  ],
  shopInfo: [
    shopInfo('shopName', 'stickerShopName'),
    shopInfo('shopAddr', 'stickerShopAddr'),
    shopInfo('shopCategory', 'stickerShopCategory'),
  ],
  content: [
    {
      field: 'aiPromptConfig',
      part: 'wordCnt',
      fieldType: Input,
      required: false,
      title: 'stickerWordCount',
    },
    {
      field: 'aiPromptConfig',
      part: 'theme',
      fieldType: MultiInput,
      title: 'stickerTheme',
      placeholder: 'stickerThemeHint',
    },
    {
      field: 'aiPromptConfig',
      part: 'keyWords',
      fieldType: KeyWords,
      title: 'stickerKeywords',
      placeholder: 'stickerKeywordHint',
    },
    { field: 'aiImages', fieldType: Images, title: 'stickerPictures' },
  ],
  suggestions: [{ field: 'suggestions', fieldType: Suggestions, title: 'stickerSuggestions' }],
  link: [
    {
      field: 'link',
      fieldType: MultiInput,
      required: true,
      title: 'stickerLink',
      placeholder: 'stickerLinkHint',
    },
  ],
  wifi: [
    {
      field: 'wifiInfo',
      part: 'wifiName',
      fieldType: Input,
      required: false,
      title: 'stickerWifiName',
    },
    {
      field: 'wifiInfo',
      part: 'wifiPassword',
      fieldType: Input,
      required: false,
      title: 'stickerWifiPassword',
    },
  ],
  channel: [
    {
      field: 'channel',
      part: 'channelId',
      fieldType: Input,
      required: false,
      title: 'stickerChannelId',
    },
    {
      field: 'channel',
      part: 'channelVideoId',
      fieldType: Input,
      required: false,
      title: 'stickerVideoId',
    },
  ],
  coupons: [{ field: 'coupons', fieldType: ListSelector, title: 'coupons' }],
};

/** The form of a function, with what it has by now. */
export function formItems(func: OwnFunction): FunctionItem[] {
  // A type that isn't known has no sections and so no specs. For moments the sections are
  // shopInfo, content and suggestions, which makes 3 + 4 + 1 = 8 specs, and 10 rows with the two
  // titles.
  const specs = sectionsOf(func.type).flatMap((section) => ITEMS[section]);
  // Only title and placeholder are taken out, to be translated; field, part, fieldType and
  // required go into the row as they stand in the table.
  const items = [...TITLES, ...specs].map(({ title, placeholder, ...spec }): FunctionItem => {
    // For the network's name this is func.wifiInfo, and the row's value is its wifiName. If the
    // function has no wifiInfo yet, the value is undefined instead of an error.
    const whole = func[spec.field];
    return {
      ...spec,
      title: t(title),
      placeholder: placeholder && t(placeholder),
      value: spec.part ? whole?.[spec.part as never] : whole,
      func: spec.field === 'suggestions' ? func : undefined,
      isTopic: func.type === PasterType.XhsNote,
      limitedLinkHost: spec.field === 'link' ? LINK_HOSTS[func.type] : undefined,
    };
  });
  // Looks at specs, not items, since items holds the two titles in any case. What gets past here
  // is show_vip, which has no sections, and unknown types.
  if (specs.length) return items;
  const info = t('stickerMemberCardInfo');
  // The row shows the translated text as its value, not the function's type, although type is the
  // field it names.
  return [...items, { field: 'type', fieldType: InfoText, title: '', value: info }];
}

interface Tutorial {
  mode: TutorialShowMode;
  paragraphs: string[];
}

/** Some functions need something that is made elsewhere. */
export function tutorialOf({ type }: OwnFunction): Tutorial {
  // Every type but this one gets an empty list, so callers can go through the paragraphs without a
  // test. Each paragraph below is a heading and its tips, parted by a line break.
  if (type !== PasterType.AddWechat) return { mode: TutorialShowMode.None, paragraphs: [] };
  return {
    mode: TutorialShowMode.Footer,
    paragraphs: [
      `${t('stickerPersonalCode')}\n${t('stickerPersonalCodeTips')}`,
      `${t('stickerLiveCode')}\n${t('stickerLiveCodeTips')}`,
    ],
  };
}
