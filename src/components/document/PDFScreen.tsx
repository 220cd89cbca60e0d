/*
 * Displays a PDF from a file on the device and offers it to the system for sharing from the
 * header. Viewer and sharing both use the same uri, so nothing is copied here.
 */
import { StyleSheet } from 'react-native';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PdfView } from '../../platform/PdfView';
import { ShareSvc } from '../../platform/ShareSvc';
import { showError } from '../popup/showError';

interface Params {
  /** A file on the device. */
  source: { uri: string };
  title: string;
}

/** Shows a paper and hands it on. */
export function PDFScreen({ route }: ScreenProps<Params>) {
  const { source, title } = route.params;

  function handleShare() {
    // The title becomes the file's name: "Invoice" is shared as "Invoice.pdf". The first result is
    // ignored, so a share that ends without an error passes silently, completed or not.
    ShareSvc.sharePdf(source.uri, `${title}.pdf`, (_isShared, error) => {
      if (error) showError(error);
    });
  }

  return (
    <DuoContentSafeAreaView style={styles.page}>
      <NavigationHeaderWithRoute
        navigationTitleItem={title}
        navigationRightItem={t('share')}
        onRightClickHandler={handleShare}
      />
      <PdfView uri={source.uri} />
    </DuoContentSafeAreaView>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 } });
