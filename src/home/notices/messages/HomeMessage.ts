import type { AlertRules } from '../../../components/reminder/alertRules';

/** 5 is one large picture, 4 a web page; all others are text, with or without a picture. */
export const MessageType = {
  text: 1,
  picture: 2,
  pictureAndText: 3,
  webPage: 4,
  poster: 5,
} as const;

/** What the main button of a message leads to. */
export interface MessageLink {
  /** 1 a page of the application, 2 a web address. */
  linkType?: number;
  linkUrl?: string;
  /** The address belongs to the app market, which wants to know who comes. */
  isMkt?: number;
  screenName?: string;
  /** JSON text. */
  screenParams?: string;
}

export interface MessageContent extends MessageLink {
  /** Under which the statistics know it: a category, "-" and a name. */
  key?: string;
  mainTitle?: string;
  mainText?: string;
  background?: string;
  /** The same picture without motion. */
  background2?: string;
  backgroundColor?: string;
  webUrl?: string;
  /** The height of the web page for a width of 1. */
  hwScale?: number;
}

/** Something that the maker tells the shops when they come home. */
export interface HomeMessage {
  id: number;
  msgType: number;
  msg: MessageContent;
  alertRules?: AlertRules;
  effectiveDateEnd?: string;
  /** Its own words for the usual ones. */
  mainBtn?: { text?: string };
  /** The wish to hear no more of it for a while. */
  subBtn?: { show?: boolean; text?: string };
}
