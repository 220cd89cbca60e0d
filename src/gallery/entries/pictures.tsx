/*
 * Collects the picture components on one page: product images, badges, a chart, a QR code,
 * scanning, cards and account icons. The product images are SVG drawings made in memory, so they
 * need no server. The chart is drawn by sending it options once it has loaded, and the scan and
 * photo screens report back through callbacks that write to the same text.
 */
import { useRef, useState } from 'react';
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native';
import { GradientButton } from '../../components/form/GradientButton';
import { GradientBackground } from '../../components/guide/GradientBackground';
import { IconTextView } from '../../components/guide/IconTextView';
import { StepNumber } from '../../components/guide/StepNumber';
import { BigAccountIcon } from '../../components/icons/AccountIcon';
import { AccountIconType } from '../../components/icons/AccountIcons';
import { WithTextIcon } from '../../components/icons/WithTextIcon';
import { AssetImages } from '../../components/picture/AssetImages';
import { type EchartsHandle, EchartsView } from '../../components/picture/EchartsView';
import { GoodsKZImageView } from '../../components/picture/GoodsKZImageView';
import { KZImageView } from '../../components/picture/KZImageView';
import { KZQRCodeImage } from '../../components/picture/KZQRCodeImage';
import { PictureCard } from '../../components/picture/PictureCard';
import { jumpToScan } from '../../components/scan/jumpToScan';
import { SolidColors, useTheme } from '../../components/theme/ThemeKit';
import { navigationRef } from '../../navigation/navigationRef';
import { GalleryStack } from '../GalleryStack';
import { Section } from '../Section';

/**
 * Builds an 800 by 600 portrait picture as a data URI. The encoding is needed because a raw #
 * would start the fragment of a URL and cut the drawing off at its first colour; "#e8896f" is
 * written as "%23e8896f".
 */
const drawing = (colour: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="600" height="800"><rect width="600" height="800" fill="${colour}"/><circle cx="300" cy="300" r="120" fill="#fff8"/><rect x="160" y="440" width="280" height="240" rx="40" fill="#fff8"/></svg>`,
  )}`;
/**
 * One drawing per colour. The whole array is passed as urls, while a single entry serves as the
 * thumbnail.
 */
const photos = ['#e8896f', '#6f9fe8', '#5fbf97', '#b08fe0', '#e0b45f'].map(drawing);

export default function Pictures() {
  // The page is passed as a component, so it is rendered inside the stack rather than next to it.
  return <GalleryStack>{PicturePage}</GalleryStack>;
}

/**
 * The first section puts a normal picture beside the awkward cases: an image without a source, one
 * whose path is /missing.png, and a goods image with a shopSpuFlag of -1.
 */
function PicturePage() {
  const { colors, isDark } = useTheme();
  // Stays null until the chart view has mounted, which is why sending to it uses optional
  // chaining.
  const chart = useRef<EchartsHandle>(null);
  // Holds the last result of either the scanner or the camera, so the newer one replaces the
  // older.
  const [code, setCode] = useState('');
  const text = { color: colors.qk_primaryInfoColor };
  // Takes the two default product pictures out and keeps the remaining assets, which the
  // AssetImages section then lists by name.
  const { SPU_DEFAULT_90, SPU_DEFAULT_DARK_90, ...badges } = AssetImages.img();

  // Runs as the chart's onload handler and uses the colours of the current theme. The chart view
  // is keyed by isDark, so switching between light and dark mounts a new one, which loads and is
  // drawn again in the new colours.
  function drawSales() {
    // Spread into both axes so that their labels share one colour.
    const axis = { axisLabel: { color: colors.qk_tertiaryInfoColor } };
    // Values and day labels are matched by position: 3200 belongs to the first day and 7900 to the
    // seventh. Both arrays must keep the same length.
    const data = [3200, 4100, 3800, 5200, 6100, 8800, 7900];
    const option = {
      grid: { left: 48, right: 12, top: 20, bottom: 28 },
      xAxis: { type: 'category', data: ['一', '二', '三', '四', '五', '六', '日'], ...axis },
      yAxis: {
        type: 'value',
        splitLine: { lineStyle: { color: colors.qk_primaryBorderColor } },
        ...axis,
      },
      series: [
        {
          type: 'line',
          smooth: true,
          data,
          color: colors.qk_primaryColor,
          areaStyle: { opacity: 0.12 },
        },
      ],
    };
    // The options cross over as text, so they may hold nothing but JSON data; a formatter
    // function, for instance, would be dropped by stringify.
    chart.current?.postMessage(JSON.stringify(option));
  }

  return (
    <ScrollView contentContainerStyle={styles.page}>
      <Section title="KZImageView, GoodsKZImageView" style={styles.row}>
        <KZImageView source={photos[0]} urls={photos} />
        <KZImageView />
        <KZImageView source="/missing.png" />
        <GoodsKZImageView source={photos[2]} urls={photos} shopSpuFlag={-1} />
      </Section>
      <Section title="AssetImages" style={styles.row}>
        {Object.entries(badges).map(([name, picture]) => (
          <Image key={name} source={picture} style={styles.badge} resizeMode="contain" />
        ))}
      </Section>
      <Section title="EchartsView">
        <EchartsView key={String(isDark)} webRef={chart} onload={drawSales} style={styles.chart} />
      </Section>
      <Section title="KZQRCodeImage, jumpToScan" style={styles.row}>
        <KZQRCodeImage value="https://example.com/member/1024" size={110} />
        <View style={styles.scan}>
          <GradientButton
            style={styles.button}
            containerStyle={styles.buttonFill}
            onPress={() =>
              jumpToScan({
                params: {
                  // Receives the text that was read together with a done function, which is called
                  // after the text has been stored.
                  didReceivedData(read, done) {
                    setCode(read);
                    done(false);
                  },
                },
              })
            }
          >
            <Text style={{ color: colors.qk_depthBgInfoColor }}>扫码</Text>
          </GradientButton>
          <Text testID="code" style={text}>
            {code}
          </Text>
          <Text
            style={text}
            onPress={() =>
              navigationRef.navigate('TakePhotoScreen', {
                // Shows the first 20 characters at most, since the path of a photo can be far
                // longer than the column is wide.
                callBack: (path: string) => setCode(path.slice(0, 20)),
              })
            }
          >
            拍单据
          </Text>
        </View>
      </Section>
      <Section title="PictureCard, WithTextIcon, account icons" style={styles.row}>
        <PictureCard
          style={styles.imageButton}
          iconView={<StepNumber step={1} />}
          title="拍照上传小票"
          detailsTitle="自动识别货品和数量"
        />
        <WithTextIcon name="shouye-maihuo" text="开单" />
        <WithTextIcon name="shouye-kehu" backgroundColor={SolidColors.blue} viewSize={40} />
        {Object.values(AccountIconType).map((type) => (
          <BigAccountIcon key={type} iconType={type} />
        ))}
      </Section>
      <Section title="Guide" style={styles.guide}>
        <GradientBackground style={styles.background}>
          <IconTextView
            title="扫码入库"
            iconConfig={{ name: 'ic_scan', size: 18, color: SolidColors.red }}
          />
        </GradientBackground>
      </Section>
    </ScrollView>
  );
}

/**
 * Rows wrap, so items of different widths move to the next line on a narrow screen. The button's
 * size sits in button, while its rounding and the centring of its label are passed separately as
 * buttonFill for the container.
 */
const styles = StyleSheet.create({
  page: { paddingBottom: 32 },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 12 },
  badge: { width: 48, height: 32 },
  chart: { height: 180 },
  scan: { gap: 12 },
  button: { width: 120, height: 40 },
  buttonFill: { borderRadius: 20, alignItems: 'center', justifyContent: 'center' },
  imageButton: { flexGrow: 1 },
  guide: { padding: 0, overflow: 'hidden' },
  background: { height: 120, padding: 16 },
});
