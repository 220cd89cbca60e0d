import { DefaultConfig } from './package/DefaultConfig';
import { TouchStickersHandler } from './TouchStickersHandler';

export class TouchStickersConfig extends DefaultConfig {
  override handler = new TouchStickersHandler();
}
