import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Touchable } from '../../components/form/Touchable';
import { SlideModal } from '../../components/picker/SlideModal';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';
import { OcrGuide } from './OcrGuide';

/** From where photos come. */
export const UploadSource = { camera: 0, album: 1, link: 3 } as const;
export type UploadSource = (typeof UploadSource)[keyof typeof UploadSource];

const OPTIONS: { titleKey: TextKey; type: UploadSource }[] = [
  { titleKey: 'takePhotos', type: UploadSource.camera },
  { titleKey: 'selectFromLibrary', type: UploadSource.album },
  { titleKey: 'scanTicketLink', type: UploadSource.link },
];

function UploadSourceSheet({ onSelect }: { onSelect: (type?: UploadSource) => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={{ width: '100%', paddingBottom: bottom }}>
      <OcrGuide />
      <View style={styles.group}>
        {OPTIONS.map(({ titleKey, type }, index) => (
          <Touchable
            key={type}
            style={[styles.option, index > 0 && styles.line]}
            accessibilityRole="button"
            onPress={() => onSelect(type)}
          >
            <Text style={styles.title}>{t(titleKey)}</Text>
          </Touchable>
        ))}
      </View>
      <Touchable
        style={[styles.group, styles.option]}
        accessibilityRole="button"
        onPress={() => onSelect()}
      >
        <Text style={styles.title}>{t('cancel')}</Text>
      </Touchable>
    </View>
  );
}

/** Asks from where a photo is to come; closed in any other way it gives nothing. */
export function showUploadSourceSheet(): Promise<UploadSource | undefined> {
  return new Promise((resolve) => {
    let isAnswered = false;
    const sheet = SlideModal.show(
      <UploadSourceSheet
        onSelect={async (type) => {
          if (isAnswered) return;
          isAnswered = true;
          await sheet.close();
          resolve(type);
        }}
      />,
      { slideModalType: 'bottom', onModalDidHidden: () => !isAnswered && resolve(undefined) },
    );
  });
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    group: {
      marginHorizontal: 12,
      marginBottom: 10,
      borderRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    option: { minHeight: 54, alignItems: 'center', justifyContent: 'center' },
    line: {
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    title: texts(theme).name,
  });
}
