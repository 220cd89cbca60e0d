/*
 * Turns a message into a CentreRow, choosing the icon and its colour by the message's tag. As an
 * observer, it draws again when observable data it reads changes.
 */
import { observer } from 'mobx-react-lite';
import type { IconName } from '../../components/icons/IconFontSet';
import { SolidColors } from '../../components/theme/ThemeKit';
import type { Message } from '../messageApi';
import { paleIcon } from '../paleIcon';
import { CentreRow } from './CentreRow';
import { TaskStateTag } from './TaskStateTag';

const { blue, green, pink, purple } = SolidColors;

/** By the tag; what concerns a chain has one for all its kinds. */
const ICONS: Record<string, [glyph: IconName, color: string]> = {
  '-1': ['notice', blue],
  1112: ['danju-xiaopiao', pink],
  3700: ['ic_transfer', blue],
  3800: ['ic_transfer', blue],
  3900: ['ic_transfer', blue],
  6300: ['danju-xiaopiao', pink],
  7100: ['kuaijiegongneng-chongzhi', green],
  AILabel: ['ic_ai', purple],
  AITicket: ['kuaijiegongneng-paizhaoruku', purple],
  aiTryOn: ['yingyong-AIchuanban', purple],
  asyncTask: ['ic_success', green],
  invWarning: ['ic_warning', '#cb361f'],
  salesDaily: ['statements', purple],
  sellerAchieve: ['ic_analyze', purple],
  ticketBrief: ['eticket_hand', pink],
  viceScanPay: ['gerenzhongxin_qianbao', green],
};
/**
 * Used for a chain tag without an entry of its own in ICONS.
 */
const OF_CHAIN: [IconName, string] = ['daiban-liansuo', blue];
const OTHER: [IconName, string] = ['ic_message', blue];

interface Props {
  message: Message;
  onPress: (message: Message) => void;
}

export const MessageRow = observer(function MessageRow({ message, onPress }: Props) {
  const { title, content, createdDate, unread, tagOne, body } = message;
  // Only the beginning of the tag counts, so a tag with "chain" further on is not meant.
  const isOfChain = /^(chain|joinChain)/.test(tagOne);
  // An exact entry comes first, then the chain, then the general icon: "asyncTask" gets the green
  // ic_success, while a tag such as "chainX" gets OF_CHAIN.
  const [name, color] = ICONS[tagOne] ?? (isOfChain ? OF_CHAIN : OTHER);
  return (
    <CentreRow
      icon={{ ...paleIcon(color), name }}
      title={title}
      text={content}
      time={createdDate}
      isUnread={Boolean(unread)}
      state={body?.state ? <TaskStateTag state={body.state} /> : null}
      onPress={() => onPress(message)}
    />
  );
});
