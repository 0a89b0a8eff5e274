/** The computer's own file dialog; empty when it was closed. It opens only in answer to a tap. */
export function chooseFiles(accept: 'image' | 'video' | 'any', many = false): Promise<File[]> {
  return new Promise((resolve) => {
    const input = document.createElement('input');
    input.type = 'file';
    input.accept = accept === 'any' ? 'image/*,video/*' : `${accept}/*`;
    input.multiple = many;
    input.onchange = () => resolve([...(input.files ?? [])]);
    input.oncancel = () => resolve([]);
    input.click();
  });
}
