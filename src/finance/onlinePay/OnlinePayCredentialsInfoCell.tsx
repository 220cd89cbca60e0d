import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { ImageUploadBox } from './ImageUploadBox';
import type { CredentialItem } from './PayApplication';

interface Props extends CredentialItem {
  photos: Record<string, string>;
  /** Left out where the photos can only be looked at. */
  onUpload?: (paramKey: string, uri: string) => Promise<unknown>;
}

/** One document of the application: what it is, and its photos. */
export const OnlinePayCredentialsInfoCell = observer(function OnlinePayCredentialsInfoCell(
  props: Props,
) {
  const { title, contents, paramKeys, photos, onUpload } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const captionOf = (index: number) =>
    paramKeys.length > 1 ? t(index ? 'cardBack' : 'cardFront') : t(title);
  return (
    <View style={styles.cell}>
      <Text style={styles.title}>{t(title)}</Text>
      <Text style={styles.contents}>{t(contents)}</Text>
      <View style={styles.photos}>
        {paramKeys.map((key, index) => (
          <ImageUploadBox
            key={key}
            title={captionOf(index)}
            docId={photos[key]}
            onUpload={onUpload && ((uri) => onUpload(key, uri))}
          />
        ))}
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    cell: {
      marginTop: 10,
      paddingVertical: 14,
      paddingHorizontal: 16,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    title: text.value,
    contents: { ...text.note, marginTop: 4, marginBottom: 12 },
    photos: { flexDirection: 'row', flexWrap: 'wrap', gap: 16 },
  });
}
