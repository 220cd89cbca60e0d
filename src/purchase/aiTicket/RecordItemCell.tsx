import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { SecondaryButton } from '../../components/form/SecondaryButton';
import { IconFont } from '../../components/icons/IconFont';
import { StatusTag } from '../../components/list/StatusTag';
import { SwipeRow } from '../../components/list/SwipeRow';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { type TextKey, t } from '../../core/texts/i18n';
import { AI_TICKET_TYPE_ID, ITicketStatus, type ReadingTask } from './AiTicketApi';

interface Props {
  task: ReadingTask;
  /** What can be done with it now; nothing where it can't be read. */
  action?: string;
  onAction: () => void;
  onDelete: () => void;
}

const STATES: Record<number, { text: TextKey; status: string }> = {
  [ITicketStatus.Failed]: { text: 'ticketCantBeRead', status: 'default' },
  [ITicketStatus.Parsing]: { text: 'ticketBeingRead', status: 'orange' },
  [ITicketStatus.Success]: { text: 'ticketWasRead', status: 'success' },
  [ITicketStatus.Created]: { text: 'ticketIsStored', status: 'info' },
};

/** A photograph that was read, or the reason why it wasn't. */
export const RecordItemCell = observer(function RecordItemCell(props: Props) {
  const { task, action, onAction, onDelete } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { docId, link, type, state, reason, createdDate } = task;
  const isOrdered = state === ITicketStatus.Created && task.isOrder;
  const { text, status } = STATES[state] ?? STATES[ITicketStatus.Parsing];
  return (
    <SwipeRow rightActions={[{ text: t('delete'), onPress: onDelete }]}>
      <View style={styles.row}>
        {type === AI_TICKET_TYPE_ID.link ? (
          <View style={[styles.picture, styles.link]}>
            <IconFont name="guanlianshangyou" size={28} color={colors.qk_primaryColor} />
          </View>
        ) : (
          <KZImageView
            style={styles.picture}
            source={getUrlFromAllByHeight.docURL(docId)}
            urls={getUrlFromAllByHeight.originDocURLs(docId)}
          />
        )}
        <View style={styles.content}>
          <View style={styles.state}>
            <StatusTag text={t(isOrdered ? 'ticketOrdered' : text)} status={status} />
            <Text style={styles.note}>{DateUtl.monthDayTimeText(createdDate)}</Text>
          </View>
          {reason ? <Text style={styles.reason}>{reason}</Text> : null}
          {link ? (
            <Text style={styles.note} numberOfLines={1}>
              {link}
            </Text>
          ) : null}
        </View>
        {action ? <SecondaryButton isSmall text={action} onPress={onAction} /> : null}
      </View>
    </SwipeRow>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 88,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      padding: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: 64, height: 64, borderRadius: 8 },
    link: {
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.qk_quaternaryFillColor,
    },
    content: { flex: 1, gap: 6 },
    state: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    note: text.note,
    reason: { ...text.note, color: colors.qk_orangeColor },
  });
}
