/*
 * Tries out the device features: turning a view into a picture, picking and cropping photos,
 * opening a PDF and sharing. Work that yields pictures goes through show, which puts the result in
 * the photos state for the Result section and reports errors. Sharing reports through the tell
 * callback instead, and the PDF button downloads a document before it opens the viewer screen.
 */
import { useRef, useState } from 'react';
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { KZQRCodeImage } from '../../components/picture/KZQRCodeImage';
import { showError } from '../../components/popup/showError';
import { useTheme } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { navigationRef } from '../../navigation/navigationRef';
import { captureView } from '../../platform/captureView';
import { documents } from '../../platform/documents';
import { imagePicker } from '../../platform/imagePicker';
import { ShareSvc } from '../../platform/ShareSvc';
import { GalleryStack } from '../GalleryStack';
import { Section } from '../Section';
import { samplePdf } from '../samplePdf';

const pdfLines = ['对账单', '客户：王芳', '应收 1,280.00 元，已收 1,000.00 元', '欠款 280.00 元'];
/**
 * A function, so the document is built when it is needed and not at load time. btoa throws on
 * characters above U+00FF, so samplePdf must return a string of byte-sized characters even though
 * the lines are Chinese.
 */
const pdfAddress = () => `data:application/pdf;base64,${btoa(samplePdf(pdfLines))}`;

/**
 * Shared callback of the share actions. The success flag is ignored; a call without an error,
 * successful or not, stays silent.
 */
const tell = (_isShared: boolean, error?: Error | string) => {
  if (error) showError(error);
};

/**
 * The keys are also the button titles, and the buttons appear in this order. Values are functions,
 * so nothing is shared until a press.
 */
const shares: Record<string, () => void> = {
  文字: () => ShareSvc.shareText({ text: '本周新款已到店' }, tell),
  链接: () => ShareSvc.shareUrlLink({ shareUrlLink: location.href, shareTitle: '新款' }, tell),
  图片: () => ShareSvc.shareImageURLs(['/favicon.ico'], tell),
  PDF: () => ShareSvc.sharePdf(pdfAddress(), '对账单.pdf', tell),
};

function Device() {
  const theme = useTheme();
  const text = texts(theme);
  // Points at the card that captureView turns into a picture. The card sets collapsable to false
  // because Android may otherwise flatten the native view away, leaving nothing to capture.
  const card = useRef<View>(null);
  const [photos, setPhotos] = useState<string[]>([]);

  // Wraps a piece of work in a press handler, so the buttons need no error handling of their own.
  // It returns a function and does not start the work itself.
  const show = (work: () => Promise<string | string[] | undefined>) => async () => {
    try {
      // Brings three kinds of result to one list: undefined becomes an empty list, a single uri
      // becomes a list of one, and a list stays as it is. The former photos are replaced, so a
      // result of undefined clears them.
      setPhotos([(await work()) ?? []].flat());
    } catch (error) {
      showError(error);
    }
  };

  // The viewer is opened with the uri that download returns, so navigation has to wait for it.
  async function openPdf() {
    const uri = await documents.download(pdfAddress(), 'statement.pdf');
    navigationRef.navigate('PDFScreen', { source: { uri }, title: '对账单' });
  }

  return (
    <ScrollView>
      <Section title="A view becomes a picture">
        <View
          ref={card}
          collapsable={false}
          style={[styles.card, { backgroundColor: theme.colors.qk_secondaryBackgroundColor }]}
        >
          <Text style={text.heading}>海港女装·旗舰店</Text>
          <KZQRCodeImage value="https://example.com/shop/1001" size={160} />
          <Text style={text.note}>扫码关注，领取优惠券</Text>
        </View>
        <ConfirmButton
          style={styles.button}
          text="生成图片"
          onClick={show(() => captureView(card))}
        />
      </Section>
      <Section title="Photos" style={styles.buttons}>
        <ConfirmButton
          style={styles.button}
          text="选择三张"
          onClick={show(() => imagePicker.openPickerForSeveral(3, showError))}
        />
        <ConfirmButton
          style={styles.button}
          text="裁剪为方形"
          onClick={show(() => imagePicker.openPicker({ width: 300, height: 300 }))}
        />
      </Section>
      <Section title="Result" style={styles.buttons}>
        {photos.map((uri) => (
          <Image
            key={uri}
            accessibilityLabel="结果"
            source={{ uri }}
            style={styles.photo}
            resizeMode="contain"
          />
        ))}
      </Section>
      <Section title="Papers and sharing" style={styles.buttons}>
        <ConfirmButton style={styles.button} text="打开 PDF" onClick={openPdf} />
        {Object.entries(shares).map(([title, share]) => (
          <ConfirmButton style={styles.button} key={title} text={title} onClick={share} />
        ))}
      </Section>
    </ScrollView>
  );
}

/**
 * The component itself is the child, not an element, so GalleryStack decides when to render it.
 */
export default () => <GalleryStack>{Device}</GalleryStack>;

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: 12, padding: 20, marginBottom: 12 },
  button: { height: 40, paddingHorizontal: 20 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
  photo: { width: 150, height: 150 },
});
