/** The sounds that come with the application. Each is loaded when it is first played. */
export const soundFiles: Record<string, () => number> = {
  'add_mat_failure.mp3': () => require('../resource/sounds/add_mat_failure.mp3'),
  'add_mat_success.mp3': () => require('../resource/sounds/add_mat_success.mp3'),
  'opreation_failured.mp3': () => require('../resource/sounds/opreation_failured.mp3'),
  'opreation_success.mp3': () => require('../resource/sounds/opreation_success.mp3'),
  'vip_shop_message.mp3': () => require('../resource/sounds/vip_shop_message.mp3'),
};

export const SOUND_VOLUME = 0.8;
