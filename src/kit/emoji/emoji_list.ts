// Written by tools/artwork/make.mjs from the list in tools/artwork/emoji.mjs.

export interface Emoji {
  /** What texts hold in its place. */
  code: string;
  /** What stands for it in a text that others than this client read. */
  sign: string;
  file: string;
  name: string;
}

const names =
  '微笑 笑哭 开心 大笑 呲牙 乐了 笑翻 眨眼 浅笑 倒立 天使 喜欢 花痴 崇拜 飞吻 亲亲 好吃 吐舌 调皮 搞怪 鬼脸 发财 抱抱 偷笑 大哭 可怜 嘘 思考 闭嘴 怀疑 无语 坏笑 不屑 白眼 尴尬 安心 失落 犯困 睡觉 口罩 发烧 受伤 恶心 感冒 好热 好冷 晕 震撼 牛仔 派对 酷 脸红 学霸 困惑 惊讶 惊恐 害怕 流泪 哼 愤怒 哈欠 赞 踩 鼓掌 拜托 加油 爱心 心碎 好的 胜利 握手 再见 碰拳 好运 比心 围观 红唇 满分 火 闪亮 星星 月亮 太阳 彩虹 云 闪电 雪花 小狗 小猫 兔子 熊猫 老虎 小猪 猴子 小鸡 海豚 樱花 向日葵 四叶草 西瓜 草莓 橘子 面条 干杯 蛋糕 奶茶 礼物 玫瑰 庆祝 奖杯 帆船 火箭 红包';
const signs =
  '😊 😂 😀 😄 😁 😆 🤣 😉 🙂 🙃 😇 🥰 😍 🤩 😘 😚 😋 😛 😜 🤪 😝 🤑 🤗 🤭 😭 🥺 🤫 🤔 🤐 🤨 😐 😏 😒 🙄 😬 😌 😔 😪 😴 😷 🤒 🤕 🤢 🤧 🥵 🥶 😵 🤯 🤠 🥳 😎 😳 🤓 😕 😮 😱 😨 😢 😤 😡 🥱 👍 👎 👏 🙏 💪 ❤️ 💔 👌 ✌️ 🤝 👋 👊 🤞 🫶 👀 💋 💯 🔥 ✨ ⭐ 🌙 ☀️ 🌈 ☁️ ⚡ ❄️ 🐶 🐱 🐰 🐼 🐯 🐷 🐵 🐣 🐬 🌸 🌻 🍀 🍉 🍓 🍊 🍜 🍻 🍰 🧋 🎁 🌹 🎉 🏆 ⛵ 🚀 🧧';

export const emojiList: readonly Emoji[] = names.split(' ').map((name, at) => ({
  code: `[${at + 1}]`,
  sign: signs.split(' ')[at]!,
  file: `images/emoji/${at + 1}.png`,
  name,
}));
