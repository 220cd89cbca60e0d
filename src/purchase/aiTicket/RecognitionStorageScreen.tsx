import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { OcrGuide } from './OcrGuide';
import { UploadSource } from './UploadSourceSheet';

/** Begins with a supplier's paper ticket: a photo, or those that were taken before. */
export function RecognitionStorageScreen({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const read = (source: UploadSource) => () => navigation.replace('AITicketScreen', { source });

  const options = [
    { title: t('takePhotos'), onPress: read(UploadSource.camera) },
    { title: t('selectFromLibrary'), onPress: read(UploadSource.album) },
    { title: t('taskList'), onPress: () => navigation.replace('AITicketScreen') },
    { title: t('cancel'), onPress: () => navigation.goBack() },
  ];

  return (
    <View style={styles.page}>
      <View style={styles.content}>
        <OcrGuide />
        <View style={styles.options}>
          {options.map(({ title, onPress }, index) => (
            <Touchable
              key={title}
              style={[styles.option, index > 0 && styles.line]}
              accessibilityRole="button"
              onPress={onPress}
            >
              <Text style={styles.title}>{title}</Text>
            </Touchable>
          ))}
        </View>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    page: { flex: 1, justifyContent: 'center', backgroundColor: '#00000066' },
    content: { width: '100%', maxWidth: 480, alignSelf: 'center' },
    options: {
      marginHorizontal: 12,
      borderRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    option: { height: 50, alignItems: 'center', justifyContent: 'center' },
    line: {
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    title: texts(theme).name,
  });
}
