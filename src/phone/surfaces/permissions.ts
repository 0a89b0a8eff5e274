import { Bell, Camera, FolderOpen, Image, type LucideIcon, Mic, PackageOpen } from 'lucide-react';
import type { PermissionName } from '@/platform/contract/phone';

/** In the words of a phone's settings. */
export const permissionWords: Record<PermissionName, { icon: LucideIcon; name: string; ask: string }> = {
  camera: { icon: Camera, name: '相机', ask: '要允许“云帆”拍摄照片和录制视频吗？' },
  microphone: { icon: Mic, name: '麦克风', ask: '要允许“云帆”录音吗？' },
  photos: { icon: Image, name: '照片和视频', ask: '要允许“云帆”访问照片和视频吗？' },
  storage: { icon: FolderOpen, name: '存储', ask: '要允许“云帆”读写此手机上的文件吗？' },
  notifications: { icon: Bell, name: '通知', ask: '要允许“云帆”发送通知吗？' },
  install: { icon: PackageOpen, name: '安装应用', ask: '要允许“云帆”安装应用吗？' },
};
