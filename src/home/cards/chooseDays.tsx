import { useContext } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Chip } from '../../components/filter/Chip';
import { DateModePicker } from '../../components/filter/DateModePicker';
import { GridView } from '../../components/filter/GridView';
import { quickSpans } from '../../components/filter/quickSpans';
import { SlideModal } from '../../components/picker/SlideModal';
import { PopupContext } from '../../components/popup/ModalContainer';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

interface Days {
  start: string;
  end: string;
}

interface Props {
  chosen: Days;
  onChoose: (days: Days) => void;
}

/** Asks for the days that the home screen is about. */
export function chooseDays({ onClosed, ...props }: Props & { onClosed: () => void }) {
  SlideModal.show(<DaysSheet {...props} />, {
    slideModalType: 'bottom',
    onModalDidHidden: onClosed,
  });
}

function DaysSheet({ chosen, onChoose }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const popup = useContext(PopupContext);

  function choose(days: Days) {
    popup.close();
    onChoose(days);
  }

  return (
    <View style={[styles.sheet, { paddingBottom: bottom + 16 }]}>
      <Text role="heading" style={styles.title}>
        {t('selectDate')}
      </Text>
      <GridView
        items={quickSpans().map(({ title, start, end }) => (
          <Chip
            key={title}
            title={title}
            isChosen={start === chosen.start && end === chosen.end}
            onPress={() => choose({ start, end })}
          />
        ))}
      />
      <DateModePicker
        onDateRangeChanged={({ start, end }) =>
          choose({ start: start.dateString, end: end.dateString })
        }
      />
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    sheet: {
      width: '100%',
      borderTopLeftRadius: 16,
      borderTopRightRadius: 16,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: { ...text.heading, paddingVertical: 14, textAlign: 'center' },
  });
}
