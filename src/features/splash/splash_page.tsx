import { useEffect } from 'react';
import { navigator } from '@/core/router/navigator';

export function SplashPage() {
  useEffect(() => {
    void navigator.replace('/index');
  }, []);
  return null;
}
