/*
 * Maps each section of a function's content to the rows that edit it. A view reads its values from
 * func and reports edits through change, naming only the fields it owns. The parent merges these
 * into the function and renders again with the result. Where a nested object is unset, an empty
 * one is passed, since those forms copy the whole object at each edit.
 */
import { t } from '../../../core/texts/i18n';
import { FuncCouponsRow } from '../../form/FuncCouponsRow';
import { FuncLinkRow } from '../../form/FuncLinkRow';
import { FuncSuggestionsRow } from '../../form/FuncSuggestionsRow';
import type { OwnFunction } from '../../Sticker';
import { LINK_HOSTS, PasterType, type Section } from '../../stickerFunctions';
import { AddWechatContent } from './AddWechatContent';
import { ChannelsLikeView } from './ChannelsLikeView';
import { ContentConfigView } from './ContentConfigView';
import { ShopInfoView } from './ShopInfoView';
import { WifiInfoView } from './WifiInfoView';

export interface SectionProps {
  func: OwnFunction;
  /**
   * Takes only the changed fields; those left out must keep their values.
   */
  change: (fields: Partial<OwnFunction>) => void;
}

/** How each part of a function's content is set up. */
export const sectionViews: Record<Section, (props: SectionProps) => React.ReactNode> = {
  wechat: ({ func: { docId, text }, change }) => (
    <AddWechatContent
      {...{ docId, text }}
      onDocIdChange={(id) => change({ docId: id })}
      onTextChange={(typed) => change({ text: typed })}
    />
  ),
  shopInfo: ({ func, change }) => (
    <ShopInfoView
      shopInfo={func.shopInfo ?? { shopName: '', shopAddr: '', shopCategory: '' }}
      onValueChange={(shopInfo) => change({ shopInfo })}
    />
  ),
  // The prompt settings and the pictures are separate fields of the function, so they are changed
  // separately.
  content: ({ func, change }) => (
    <ContentConfigView
      isTopic={func.type === PasterType.XhsNote}
      aiImages={func.aiImages}
      aiPromptConfig={func.aiPromptConfig ?? { wordCnt: '', theme: '', keyWords: [] }}
      onValueChange={(aiPromptConfig) => change({ aiPromptConfig })}
      onDocIdsChange={(aiImages) => change({ aiImages })}
    />
  ),
  suggestions: ({ func, change }) => (
    <FuncSuggestionsRow
      formItem={{ title: t('stickerSuggestions'), value: func.suggestions, func }}
      onChange={(suggestions) => change({ suggestions })}
    />
  ),
  // The type of the function selects the entry of LINK_HOSTS that is given to the row.
  link: ({ func, change }) => (
    <FuncLinkRow
      formItem={{
        title: t('stickerLink'),
        placeholder: t('stickerLinkHint'),
        value: func.link,
        required: true,
        limitedLinkHost: LINK_HOSTS[func.type],
      }}
      onChange={(link) => change({ link })}
    />
  ),
  wifi: ({ func, change }) => (
    <WifiInfoView
      wifiInfo={func.wifiInfo ?? { wifiName: '', wifiPassword: '' }}
      onValueChange={(wifiInfo) => change({ wifiInfo })}
    />
  ),
  // An unset channel can be passed as it is, because ChannelsLikeView has its own empty default.
  channel: ({ func, change }) => (
    <ChannelsLikeView channel={func.channel} onChannelChange={(channel) => change({ channel })} />
  ),
  coupons: ({ func, change }) => (
    <FuncCouponsRow
      formItem={{ title: t('coupons'), value: func.coupons }}
      onChange={(coupons) => change({ coupons })}
    />
  ),
};
