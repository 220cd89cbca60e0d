import { ENGLISH } from '../core/texts/english';
import { traditional } from '../core/texts/traditional';
import { translator } from '../core/texts/translator';

const WORDS: Record<string, string> = {
  为您挑选的货品: 'Chosen for you',
  '此分享不存在或已失效。': "This isn't shared any more.",
  '喜欢的话，欢迎到店试穿。': 'Do you like them? Come and try them on in the shop.',
  '喜欢的话，欢迎到店选购。': 'Do you like it? You are welcome in the shop.',
  试穿: 'Try them on',
  试衣点数: 'Try-on credits',
  '剩余{}点Pelmo': '{} Pelmo {:credit|credits} left',
  '充值成功，点数已到账。': 'Paid. The credits are on your account.',
  '充值{}点': 'Buy {} {:credit|credits}',
  返回: 'Back',
  确定: 'OK',
  保存: 'Save',
  已保存: 'Saved',
  支付: 'Pay',
  '页面已过期，请返回后重新打开。': 'This page has expired. Please go back and open it again.',
  '此页面由联网服务提供，本机服务器没有它的内容。':
    "This page comes from an online service, which the shop's own server doesn't have.",

  在线客服: 'Support chat',
  '这里没有客服人员，使用说明请看“帮助”。':
    'Nobody answers here. “Help” in the shop’s menu says how things are done.',
  商城订单: 'Online shop order',
  '订单详情由线上商城提供，本机服务器没有商城。':
    "The online shop shows its orders here, which the shop's own server doesn't have.",

  服务协议: 'Service Agreement',
  隐私政策: 'Privacy Policy',
  帮助中心: 'Help',
  登录: 'Logging in',
  '店主在“员工”中添加手机号后，员工即可用它登录。':
    'Staff log in with the number that the owner of the shop has added under “Staff”.',
  '演示店铺的账号，密码在启动服务器时显示：':
    'Accounts of the demonstration shop. The server shows their passwords when it starts:',
  '老板：{}': 'Owner: {}',
  '店长：{}': 'Manager: {}',
  '店员：{}': 'Cashier: {}',
  '收货员：{}': 'Receiver: {}',
  '拿货账号：{}': 'Buyer: {}',
  开单: 'Selling',
  '扫码或搜索货品即可加入单据；点击货品可以修改数量、价格和折扣。离开前可以挂单，稍后继续。':
    'Scan goods or search for them to put them on the bill; tap them to change number, price and discount. A bill can be parked and taken up again later.',
  退货: 'Returns',
  '在销售单详情中选择要退的货品和数量。在线支付的款项原路退回，需要输入店铺的安全码。':
    "Choose on the page of a sale what comes back. What was paid online goes back the same way and needs the shop's security code.",
  没有网络: 'Without a network',
  '货品、客户和条码保存在设备上，没有网络时也能查找；保存单据需要网络。':
    'Goods, customers and barcodes lie on the device and are found without a network; saving a bill needs one.',
  网页与设备: 'Web pages and the device',
  '检查网页能否使用定位、相册和小程序':
    'Try whether web pages reach the location, the photos and other applications',
  '详细的帮助文档由联网服务提供，本机服务器没有它们的内容。':
    "An online service has more detailed help, which the shop's own server doesn't have.",
  获取定位: 'Get the location',
  保存三张图片: 'Save three pictures',
  保存视频: 'Save a video',
  打开微信小程序: 'Open a WeChat mini program',
  打开支付宝小程序: 'Open an Alipay mini program',
  分享小程序: 'Share a mini program',

  '今天新登记的姓名过多，请联系店长': 'Too many new names today. Please talk to the manager',
  考勤码已失效: 'This attendance code is no longer valid',
  您的姓名: 'Your name',
  '您刚刚打过卡，现在要下班打卡吗？':
    'You have just clocked in or out. Do you want to clock out now?',
  下班打卡: 'Clock out',
  打卡: 'Clock in or out',
  '{}，上班打卡成功：{}': '{}, clocked in at {}',
  '{}，下班打卡成功：{}': '{}, clocked out at {}',

  '日报不存在，或您没有查看权限。': 'There is no such report, or you may not see it.',
  营业日报: 'The day in the shop',
  销售: 'Sales',
  销售额: 'Sales total',
  单数: 'Sales',
  件数: 'Pieces',
  销售分类: 'Sales by category',
  客户: 'Customers',
  新增客户: 'New customers',
  客户总数: 'All customers',
  货品: 'Goods',
  库存件数: 'Pieces in stock',
  采购件数: 'Pieces bought',

  '此单据不存在或已停止分享。': "This bill doesn't exist or is shared no more.",
  采购单: 'Purchase',
  '采购单 {}': 'Purchase {}',
  已作废: 'Cancelled',
  '供应商：': 'Supplier: ',
  规格: 'Colour, size',
  数量: 'Number',
  金额: 'Amount',
  合计: 'Total',

  '此订单不存在。': 'There is no such order.',
  短信充值: 'Buy text messages',
  '{}条短信，共{}元': '{} {:text message|text messages} for ¥{}',
  '{}条短信，{}元': '{} {:text message|text messages} for ¥{}',
  '支付成功，{}条短信已到账。': 'Paid: {} {:text message was|text messages were} added.',
  '剩余{}条': '{} {:is|are} left',
  生日祝福: 'Birthday greetings',
  短信签名: 'Signature of text messages',
  店铺名称: 'Name of the shop',
  生日当天自动发送: 'Send them on the birthday',
  短信模板: 'Templates for text messages',
  使用此模板: 'Use this template',
  新模板: 'New template',
  保存并使用: 'Save and use',
  群发短信: 'Write to customers',
  全部客户: 'All customers',
  生日客户: 'Birthdays',
  优惠券到期客户: 'Coupons ending',
  潜力客户: 'Potential customers',
  新成交客户: 'New buyers',
  活跃客户: 'Active customers',
  不活跃客户: 'Quiet customers',
  流失客户: 'Lost customers',
  短信内容: 'Your message',
  下一步: 'Next',
  发送: 'Send',
  '发给{}位客户，共{}条短信': 'To {} {:customer|customers}, as {} {:text message|text messages}',
  '已发送给{}位客户': 'Sent to {} {:customer|customers}',
  最近发送: 'Sent lately',
  '{}条': '{} {:text message|text messages}',
  没有可以收到短信的客户: 'No customer here has a phone number',
  '短信余额不足，本次需要{}条': 'This takes {} {:text message|text messages}, more than are left',
  '现在需要{}条短信，请返回重新确认':
    'This takes {} {:text message|text messages} by now. Go back and look at it again',
  请先设置短信签名: 'Set the signature of your text messages first',

  充值: 'Payment',
  '此充值不存在或已失效。': "This payment doesn't exist any more.",
  '充值{}，用于退款': 'Pay in {} for the refund',
  '充值成功，已退款。': 'Paid in and refunded.',
  '余额已足，可以退款': 'There is enough money now for the refund',
  '已退款。': 'Refunded.',
  '退款不能完成，没有收款：{}': 'No refund is possible, and nothing was paid: {}',

  在线支付: 'Online payment',
  '顾客扫码付款，货款自动记账，并可提现到银行卡。':
    'Customers pay by scanning a code; the money is booked by itself and can be paid out to a bank card.',
  立即开通: 'Set it up now',
  微信会员卡: 'WeChat member card',
  '完成商户认证后，顾客可在微信卡包中使用本店会员卡。':
    'Once the shop is verified, customers have its member card in WeChat.',
  去认证: 'Verify the shop',
  '商户 {}：{}': 'Merchant {}: {}',
  已失效: 'no longer valid',
  审核中: 'being checked',
  审核未通过: 'refused',
  已开通: 'open',
  待授权: 'waits for authorisation',
  待签约: 'waits for the contract',
  开通在线支付: 'Set up online payment',
  填写开通资料: 'Enter the details',
  '请准备身份证、店铺照片和结算银行卡。':
    'You need an identity card, photos of the shop and a bank card.',
  '当前门店未开通在线支付。': "This shop hasn't set up online payment.",
  钱包: 'Wallet',
  '余额 {}': 'Balance {}',
  签约提现银行卡: 'Sign for the bank card that gets the money',
  提现已提交: 'The withdrawal is under way',
  全部提现: 'Withdraw all',
  提现银行卡签约: 'Contract for the bank card',
  '收款银行卡：{}': 'The money goes to this card: {}',
  '收款银行卡已更换，原卡：{}': 'Somebody has changed the card. Until now it was: {}',
  同意并签约: 'Agree and sign',
  '签约成功。': 'Signed.',
  '签约已失效，请返回后重试。': 'This contract has expired. Please go back and try again.',
  '收款码由银行寄送，本机服务器没有收款码。':
    "The bank sends the payment codes; the shop's own server has none.",
  在线支付服务协议: 'Terms of online payment',
  '本机服务器仅供演示，不产生真实的资金往来。':
    "The shop's own server is for demonstration: no real money moves.",
  样本证件: 'Sample cards',
  '本机服务器只认得这些证件：点按图片即可保存，再在应用中上传。':
    "The shop's own server knows only these cards: tap a picture to save it, then choose it in the application.",
  '居民身份证（样本）人像面': 'Identity card (sample), front',
  '居民身份证（样本）国徽面': 'Identity card (sample), back',
  '居民身份证（样本）国徽面，已过期': 'Identity card (sample), back, expired',
  '银行卡（样本）': 'Bank card (sample)',
  '门头照（样本）': 'Shop front (sample)',
  '店内照（样本）': 'Inside the shop (sample)',

  '此页面的地址已失效，请使用启动时显示的地址。':
    'This address is no longer valid. Please use the one that the start has shown.',
  锦绣服饰批发: 'The wholesaler',
  '卖货（赊账）': 'Sell to the shop on credit',
  木子连锁总部: 'The head office',
  '件（退货填负数）': 'pieces (less than 0: returned)',
  发一批货: 'Send goods',
  '款，每个颜色尺码': 'styles; of each colour and size',
  件: 'pieces',
  修改已发的单据: 'Change a bill that was sent',
  第一行: 'First line:',
  '件，单价': 'pieces, price',
  不变: 'as it is',
  '{}：已修改': '{} was changed',
  撤回已发的单据: 'Withdraw a bill that was sent',
  已撤回: 'Withdrawn',
  一次卖出很多新款: 'Sell many new styles at once',
  款: 'styles',
  '卖出与店里款号、条码冲突的货品': 'Sell goods whose codes the shop uses for others',
  '{}：{}件，{}。小票：{}': '{}: {} {:piece|pieces}, {}. Its paper: {}',
  '{}件': '{} {:piece|pieces}',
  按库存发出要货单: 'Send what the shop asks for, as far as it is there',
  不发要货单: "Don't send what the shop asks for",
  没有待处理的要货单: 'The shop asks for nothing',
  '{}：要货{}件，发货{}件': '{}: {} {:piece|pieces} asked for, {} sent',
  '{}：未发货': '{}: nothing sent',
  '{}：门店已修改，请核对后再处理': '{}: the shop has changed it. Please look again',
  最近销售: 'Latest sales',
  小票: 'Paper',
  '没有这张小票。': 'There is no such paper.',

  店铺设备: 'Devices of the shop',
  '{} · {}': '{} · {}',
  '已连接 Wi-Fi': 'Connected to the Wi-Fi',
  'Wi-Fi 密码不正确': "The Wi-Fi's password isn't right",
  '已扫描 {}': '{} was scanned',
  没有设备在接收这把扫码枪: 'No device listens to this scanner',
  手机上还没有配网二维码: 'No phone shows a code for the Wi-Fi yet',
  扫码枪: 'Scanner',
  云打印盒: 'Printer box',
  云小票机: 'Cloud receipt printer',
  云标签机: 'Cloud label printer',
  店内网络: "The shop's Wi-Fi",
  未联网: 'no Wi-Fi',
  在线: 'online',
  离线: 'offline',
  空闲: 'free',
  未绑定: 'not added',
  条码: 'Barcode',
  扫描: 'Scan',
  扫描手机上的配网码: "Scan the phone's Wi-Fi code",
  关机: 'Switch off',
  开机: 'Switch on',
  'Wi-Fi 名称': 'Wi-Fi name',
  'Wi-Fi 密码': 'Wi-Fi password',
  连接: 'Connect',
  打印的小票: 'Printed papers',
  '还没有打印。用云盒或电脑打印后，小票会出现在这里。':
    'Nothing has been printed yet. What the printer box or the computer prints appears here.',
  电脑打印: 'Computer',
  '云盒 {}': 'Printer box {}',

  碰一碰贴纸: 'Touch stickers',
  '此贴纸还没有启用。': "This sticker isn't in use yet.",
  '店家正在准备内容，请稍后再来。':
    'The shop is still preparing this page. Please come back later.',
  '长按图片识别二维码，或保存后在微信中扫一扫。':
    'Press the picture for long to follow its code, or save it and scan it in WeChat.',
  门店: 'Shop',
  门店地址: 'Address',
  '建议{}字左右': 'About {} letters',
  '请写下您自己的感受。': 'Say in your own words what you like.',
  '可以参考这段文字：': 'You could write this:',
  复制文字: 'Copy',
  已复制: 'Copied',
  换一条: 'Another',
  '长按图片即可保存，再写下您自己的感受。':
    'Press a picture for long to save it, and say in your own words what you like.',
  '在微信视频号中搜索并点赞。': 'Look for it in WeChat Channels, and like it.',
  视频号: 'Channel',
  视频: 'Video',
  优惠券: 'Coupons',
  手机号: 'Mobile number',
  验证码: 'Code',
  领取: 'Get it',
  验证码已发送到: 'We have sent a code to',
  '没有收到？一分钟后可以重新发送。': 'No message? We can send another one after a minute.',
  重新发送: 'Send again',
  更换手机号: 'Another number',
  '此优惠券已停止领取。': "This coupon isn't given out any more.",
  '已领取1张优惠券，结账时报手机号即可使用':
    'You have got a coupon. Say your mobile number when you pay',
  '已领取{}张优惠券，结账时报手机号即可使用':
    'You have got {} {:coupon|coupons}. Say your mobile number when you pay',

  电子小票: 'Your receipt',
  我的小票: 'My receipts',
  订单: 'Order',
  保存图片: 'Save the picture',
  查看我的小票: 'Show my receipts',
  以后的小票也在手机上看: 'Get later receipts on your phone too',
  '以后的小票也会出现在这里，请收藏此页面。':
    'Later receipts appear here too: keep this page as a bookmark.',
  '还没有小票。': 'There are no receipts yet.',
  '此小票不存在或已失效。': "This receipt doesn't exist any more.",
  会员卡: 'Member card',
  领取会员卡: 'Get the card',
  '此会员卡已停止领取。': "This card isn't given out any more.",
  结账时请出示此码: 'Show this code when you pay',
  '收藏此页面，下次可直接打开会员卡。': 'Keep this page as a bookmark: it opens your card.',
  等级: 'Level',
  积分: 'Points',
  储值: 'Stored money',
  赠送金: 'Gift money',
  赠品: 'Gift',
  余额: 'Balance',
  待付: 'To pay',
  '有效期至{}': 'Valid until {}',
  '{}起可用': 'Valid from {} on',
  '剩{}次': '{} {:visit|visits} left',
  网上商城: 'Online shop',
  '网上商城尚未开通，暂时不能在线购买，请到店咨询。':
    "The online shop isn't open yet, so nobody can buy here. Please ask in the shop.",

  积分明细: 'Points',
  余额明细: 'Balance',
  消费记录: 'Purchases',
  暂无记录: 'Nothing yet',
  消费: 'Purchase',
  储值充值: 'Top-up',
  充值赠送: 'Gift with a top-up',
  付费会员: 'Paid membership',
  积分抵扣: 'Paid with points',
  退回积分: 'Points given back',
  期初积分: 'Points from before',
  积分调整: 'Correction',
  还款: 'Debt paid',
  消费返现: 'Cash back',
  推荐奖励: 'For a friend you brought',
  次卡: 'Visit pass',
  期初余额: 'From before',
  余额调整: 'Correction',

  特价货品除外: 'Not for special offers',
  限部分货品: 'For some goods only',
  '适用门店：': 'Only in ',
  生日期间可用: 'For your birthday',
  '领取后{}天内有效': 'Valid for {} {:day|days} once you have it',
  '领取后{}个月内有效': 'Valid for {} {:month|months} once you have it',
  '领取后{}年内有效': 'Valid for {} {:year|years} once you have it',
  '领取后{}小时内有效': 'Valid for {} {:hour|hours} once you have it',
  '满{}减{}': '{2} off from {1} on',
  '满{}打{}折': '-{2-折}% from {1} on',
  '无门槛减{}': '{} off',
  '无门槛打{}折': '-{-折}%',
  '还没有绑定的贴纸。用应用扫描二维码，或输入下面的编号。':
    'Stickers that no shop uses yet. Scan their codes with the application, or type what stands below.',
  '没有新的贴纸，请在应用中领取。': 'There are no new stickers. Ask for some in the application.',
  '邀请店铺建立连接，或让老板扫描连接码':
    'Invite the shop to connect, or let its owner scan the code',
  连接码: 'Its code',
  没有选择邀请方: 'Nobody was chosen who invites',
  '{}已发出邀请': '{} has invited the shop',
  审核申请加入连锁的门店: 'Shops that would like to join the chain',
  没有待审核的门店: 'No shop is waiting',
  同意加入: 'Admit',
  不同意: 'Refuse',
  '{} 已加入连锁': '{} have joined the chain',
  '{} 未通过审核': '{} were refused',
};

const TEXTS: Record<string, string> = { ...ENGLISH, ...WORDS };
const english = translator(TEXTS);
const inOtherSigns = translator(
  Object.fromEntries(Object.keys(TEXTS).map((text) => [text, traditional(text)])),
  'zh',
);

/** Scripts, what is drawn on paper and what somebody typed stay as they are. */
const KEPT = /(<(script|style|svg|textarea|code|bdi)\b[\s\S]*?<\/\2>)/;
const SHOWN = /(?<=>|^)([^<>]*[\u4e00-\u9fff][^<>]*)|(?<=\s(?:placeholder|alt)=")([^"]*)/g;

/** Agreements stand below each other in both languages. */
const CHINESE_SECTION = /<section lang="zh-CN">[\s\S]*?<\/section>\s*<hr>/;

function reworded(page: string, say: (text: string) => string) {
  // Each kept part is followed by the name of its tag.
  const parts = page.split(KEPT).filter((_part, index) => index % 3 !== 2);
  return parts
    .map((part, index) =>
      index % 2 ? part : part.replace(SHOWN, (text) => text.replace(/\S.*\S|\S/s, say)),
    )
    .join('');
}

const pageInEnglish = (page: string) =>
  reworded(page.replace(CHINESE_SECTION, '').replace(/lang="zh[^"]*"/, 'lang="en"'), (text) =>
    english(text).replaceAll('：', ': '),
  );

/** `languages` are those that a browser asks for; who names none gets the page as it is. */
export function inLanguageOf(languages = 'zh', page: string) {
  if (/^zh-(tw|hk|mo|hant)/i.test(languages)) return reworded(page, inOtherSigns);
  return /^(?!zh)[a-z]{2}/i.test(languages) ? pageInEnglish(page) : page;
}
