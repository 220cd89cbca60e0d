/*
 * Draws one row of the message centre: an icon with an unread dot, a title with its time, and
 * below them a text and a state. The caller decides what stands in the state and actions slots.
 * The row holds no state of its own.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont, type IconFontProps } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';

/**
 * CentreList computes its offsets from this number, so whatever a row shows has to fit into it.
 * The title is therefore cut after one line and the text after two.
 */
export const ROW_HEIGHT = 94;

interface Props {
  icon: IconFontProps;
  title: string;
  /**
   * Left out or empty, it takes no room, and the state stands alone on the second line.
   */
  text?: string;
  time?: string;
  isUnread?: boolean;
  /** How far it is, below the time. */
  state?: ReactNode;
  /** What can be done with it. */
  actions?: ReactNode;
  /**
   * Answers a press on the icon or the texts. The actions lie beside that touchable and not within
   * it, so pressing one of them doesn't open the row as well.
   */
  onPress: () => void;
}

/** Something to read, or a task. All are of one height, so that lists know where each is. */
export function CentreRow(props: Props) {
  const { icon, title, text, time, isUnread, state, actions, onPress } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <Touchable role="button" style={styles.body} onPress={onPress}>
        <View>
          <IconFont {...icon} />
          {isUnread ? (
            <View style={styles.dot} role="img" accessibilityLabel={t('unread')} />
          ) : null}
        </View>
        <View style={styles.texts}>
          <View style={styles.line}>
            <Text style={styles.title} numberOfLines={1}>
              {title}
            </Text>
            <Text style={styles.time}>{DateUtl.dateTimeText(time)}</Text>
          </View>
          <View style={styles.line}>
            {text ? (
              <Text style={styles.text} numberOfLines={2}>
                {text}
              </Text>
            ) : null}
            {state}
          </View>
        </View>
      </Touchable>
      {actions}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // The hairline below lies within the fixed height, since React Native counts borders as part of
  // it; row n so begins at exactly n times ROW_HEIGHT. The dot's border has the colour of the
  // row's background, which sets it apart from the icon it overlaps.
  return StyleSheet.create({
    row: {
      height: ROW_HEIGHT,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingHorizontal: 16,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    body: { flex: 1, height: '100%', flexDirection: 'row', alignItems: 'center', gap: 12 },
    dot: {
      position: 'absolute',
      top: -3,
      right: -3,
      width: 10,
      height: 10,
      borderRadius: 5,
      borderWidth: 1,
      borderColor: colors.qk_secondaryBackgroundColor,
      backgroundColor: colors.qk_redColor,
    },
    texts: { flex: 1, gap: 6 },
    line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    title: { ...text.name, flex: 1 },
    time: text.caption,
    text: { ...text.body, flex: 1 },
  });
}
