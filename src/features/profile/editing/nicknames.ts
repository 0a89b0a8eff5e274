/** For whoever wants a name and has no idea. */
export const nicknames: readonly string[] =
  '云边小舟 晚风有信 山海旅人 南风知意 半山听雨 星河渡口 青柠汽水 落日飞行 海盐汽笛 松间明月 一叶轻帆 橘子信号 白露未晞 月亮邮差 北岛以北 清晨厨房 云上观察员 海岸线日记 慢半拍 三分糖 灯塔看守人 雨后的街 纸飞机 山茶与猫 远洋来信 小满有风 蓝色时刻 风铃草 春日列车 今天有云'.split(
    ' ',
  );
