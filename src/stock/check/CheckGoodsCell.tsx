import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { SwipeRow } from '../../components/list/SwipeRow';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { CheckFigures, type Figures } from './CheckFigures';

interface Props {
  docId?: string;
  name: string;
  /** Style code, and colour and size of a single line. */
  details: (string | undefined)[];
  figures: Figures;
  rem?: string;
  /** Something that one has to know about the count. */
  note?: string;
  /** Whether the colours and sizes of a style are listed below it; nothing for a single line. */
  isOpen?: boolean;
  onToggle?: () => void;
  onPress?: () => void;
  onDelete?: () => void;
  children?: ReactNode;
}

/** Counted goods: a style, or one colour and size of it. */
export const CheckGoodsCell = observer(function CheckGoodsCell(props: Props) {
  const {
    docId = '',
    name,
    details,
    figures,
    rem,
    note,
    isOpen,
    onToggle,
    onPress,
    onDelete,
  } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const remove = onDelete && {
    text: t('delete'),
    onPress: onDelete,
  };
  return (
    <SwipeRow rightActions={remove ? [remove] : []}>
      <View style={styles.row}>
        <TouchableOpacity
          style={styles.main}
          activeOpacity={0.7}
          accessibilityRole="button"
          disabled={!onPress}
          testID="check-goods"
          onPress={onPress}
        >
          <KZImageView
            name={name}
            style={styles.picture}
            source={getUrlFromAllByHeight.docURL(docId.split(',')[0])}
            userInteractionEnabled={false}
          />
          <View style={styles.texts}>
            <Text style={styles.name} numberOfLines={1}>
              {name}
            </Text>
            <Text style={styles.details} numberOfLines={1}>
              {details.filter(Boolean).join(' · ')}
            </Text>
            {rem ? (
              <Text style={styles.rem} numberOfLines={1}>
                {rem}
              </Text>
            ) : null}
            {note ? <Text style={styles.rem}>{note}</Text> : null}
            <CheckFigures {...figures} />
          </View>
        </TouchableOpacity>
        {onToggle ? (
          <Touchable
            hitSlop={14}
            accessibilityRole="button"
            accessibilityLabel={`${name} ${t('colorAndSize')}`}
            aria-expanded={isOpen}
            onPress={onToggle}
          >
            <IconFont
              name={isOpen ? 'ic_arrow_10_up' : 'ic_arrow_10_down'}
              size={14}
              color={colors.qk_tertiaryInfoColor}
            />
          </Touchable>
        ) : null}
      </View>
    </SwipeRow>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingRight: 16,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    main: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingLeft: 16,
      paddingVertical: 10,
    },
    picture: { width: 64, height: 64, borderRadius: 8 },
    texts: { flex: 1, gap: 4 },
    name: { ...text.value, fontWeight: '500' },
    details: text.note,
    rem: { ...text.caption, color: colors.qk_orangeColor },
  });
}
